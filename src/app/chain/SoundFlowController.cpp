/*
 * Carries out edits of the effect chain and keeps three things in step with it: the values knobs
 * return to, a running trial, and the listeners. Edits that replace, move or reload effects run
 * inside editSilently, which fades the sound out and evens the amps' loudness. The chain then
 * calls the observer methods at the end, which update the records and emit the signals. Only one
 * controller may exist at a time, since switchFx and others find it through a global pointer.
 */
#include "app/chain/SoundFlowController.h"

#include <algorithm>
#include <cassert>

#include "app/chain/FxTrial.h"
#include "app/chain/WorkingChain.h"
#include "app/chain/cabinetSwitch.h"
#include "app/chain/chainEvents.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "effects/registry.h"
#include "packs/sound/OlvexFx.h"

namespace {
SoundFlowController* theSoundFlow = nullptr;

void setStartValues(CFx& fx) {
    const EffectEntry* entry = findEffect(toUtf8(fx.GetDescriptorId()));
    // An effect that the registry doesn't know keeps the values it was created with.
    if (!entry) return;
    for (const auto& [parameter, value] : startValues(fx.GetEffect()->parameterRows())) {
        fx.SetParameter(parameter, value);
    }
    fx.SetTrim(dbToGain(entry->startDb));
}

/// While nothing is heard. The amps are as loud afterwards as before.
template <class Edit>
void editSilently(SoundFlowModel& model, const Edit& edit, const FxParts* before = nullptr) {
    model.FadeOutAndWait();
    keepLoudness(model.Fxs(), edit, before);
    model.FadeIn();
}

/// The panel of the effect at this place lets go of it meanwhile.
template <class Edit>
void editSilently(SoundFlowModel& model, int place, const Edit& edit,
                  const FxParts* before = nullptr) {
    // Asked before the edit, since the selected pointer may belong to the very effect that is
    // replaced. Afterwards whatever stands at the place is selected, so the panel opens on the new
    // one.
    const bool isSelected = model.Fxs().At(place) == model.SelectedFx();
    if (isSelected) model.SetSelectedFx(nullptr, kSelectedByEngine);
    editSilently(model, edit, before);
    if (isSelected) model.SetSelectedFx(model.Fxs().At(place), kSelectedByEngine);
}
}  // namespace

SoundFlowController& soundFlowController() {
    assert(theSoundFlow);
    return *theSoundFlow;
}

SoundFlowController::SoundFlowController(SoundFlowModel& model) : m_model(model) {
    assert(!theSoundFlow);
    theSoundFlow = this;
    m_working = std::make_unique<WorkingChain>(*this);
    registerChainEvents();
    // Qt calls slots in the order of their connection: effects that have arrived are put into the
    // chain before looksChanged makes anyone draw it.
    connect(this, &SoundFlowController::offersChanged, this, &SoundFlowController::putArrived);
    connect(this, &SoundFlowController::offersChanged, this, &SoundFlowController::looksChanged);
    static_cast<SigPath&>(m_model).addObserver(this);
    m_model.Fxs().addObserver(this);
}

SoundFlowController::~SoundFlowController() {
    removeChainEvents();
    theSoundFlow = nullptr;
    m_model.Fxs().removeObserver(this);
    static_cast<SigPath&>(m_model).removeObserver(this);
}

// Only switching on can be refused; switching off goes through even where there is a note. A
// running trial hears of it first, so that its record of the chain gets the same change.
void SoundFlowController::switchFx(CFx& fx, bool on) {
    const SoundFlowController& flow = soundFlowController();
    const QString note = flow.noteOn(fx);
    if (on && !note.isEmpty())
        return answerPlayer("The cabinet is " + note.toLower().toStdString());
    if (flow.m_trial) flow.m_trial->followSwitch(flow.placeOf(fx), on);
    keepLoudness(flow.m_model.Fxs(), [&] { on ? fx.ActivateFx() : fx.Deactivate(); });
}

QString SoundFlowController::noteOn(const CFx& fx) const { return whyOff(m_model.Fxs(), fx); }

void SoundFlowController::exchangeFx(int first, int second) {
    const int count = m_model.Fxs().Count();
    // Places outside the chain are ignored: with five effects, 0 to 4 are valid. The records
    // needn't be changed here, as OnItemsExchanged does that.
    if (first == second || std::min(first, second) < 0 || std::max(first, second) >= count) return;
    editSilently(m_model, [&] { m_model.Fxs().Exchange(first, second); });
}

void SoundFlowController::pickWithDescriptor(IFxDescriptor& descriptor, CabinetSwitch cabinet) {
    CFx* const old = selectedFx();
    if (!old || old->GetDescriptor() == &descriptor) return;
    if (isFree(descriptor)) replaceFx(placeOf(*old), descriptor, old->active, cabinet);
}

// Gives the chain's size, not -1, for an effect that isn't in it.
int SoundFlowController::placeOf(CFx& fx) const {
    const auto& fxs = m_model.Fxs().items();
    return static_cast<int>(std::ranges::find(fxs, &fx) - fxs.begin());
}

bool SoundFlowController::isFree(IFxDescriptor& descriptor) const {
    for (CFx& fx : m_model.Fxs()) {
        if (fx.GetDescriptor() == &descriptor && CFxs::IsKept(fx)) return false;
    }
    return true;
}

CFx* SoundFlowController::createFx(IFxDescriptor& descriptor) {
    CFx* const fx = descriptor.CreateFx();
    setStartValues(*fx);
    return fx;
}

void SoundFlowController::replaceFx(int place, IFxDescriptor& descriptor, bool isOn,
                                    CabinetSwitch cabinet, const FxValues* values,
                                    const FxParts* before) {
    CFxs& fxs = m_model.Fxs();
    // Created and set before the fade, so that the silence lasts only as long as the exchange
    // itself.
    CFx* const fx = createFx(descriptor);
    if (values) values->now.putInto(*fx);
    // Comes after the values, so that isOn decides whatever they say about the switch.
    isOn ? fx->ActivateFx() : fx->Deactivate();
    const auto edit = [&] {
        fxs.Replace(place, fx, false);
        if (cabinet == CabinetSwitch::Follows) switchCabinetBehind(fxs, place);
        // Must happen before editSilently selects the place again, or a panel that opens then
        // would find the defaults of the effect before.
        m_defaults.renew(place, values ? values->defaults : FxState::of(*fx));
    };
    editSilently(m_model, place, edit, before);
}

// Both states start as copies of the present one, so they have the same parameters, as
// PresetSnapshot::write needs. Only the knob values of the defaults are then exchanged; switch and
// trim stay the present ones.
FxValues SoundFlowController::valuesOf(CFx& fx) const {
    FxValues values{FxState::of(fx), FxState::of(fx)};
    for (auto& [index, value] : values.defaults.values) value = defaultParameter(fx, index);
    return values;
}

FxValues SoundFlowController::chosen(CFx& fx) const {
    return m_trial ? m_trial->chosen(fx) : valuesOf(fx);
}

void SoundFlowController::beginTrial() {
    // A second call in the same place goes on with the running trial and its record. In another
    // place the old one is left first, with its signals.
    if (m_trial && m_trial->isHere()) return;
    leaveTrial();
    m_trial = std::make_unique<FxTrial>(*this);
}

void SoundFlowController::endTrial() { m_trial.reset(); }

void SoundFlowController::leaveTrial() {
    if (!m_trial || !m_trial->isHeard()) return endTrial();
    // Listeners to replacing can still ask chosen for the sound before the trial. Once the trial
    // has ended, the same question gives what is heard, and replaced(false) says that nobody chose
    // it.
    emit replacing();
    endTrial();
    emit replaced(false);
}

void SoundFlowController::reloadPack(int place, PackKnobs knobs) {
    CFxs& fxs = m_model.Fxs();
    auto* const fx = dynamic_cast<OlvexFx*>(fxs.At(place));
    if (!fx) return;
    // Everything that load() may change is read beforehand: the values, the need for a cabinet,
    // and whether there were any knobs that could follow.
    const FxValues before = valuesOf(*fx);
    const bool neededCabinet = needsCabinet(*fx);
    const bool follow = knobs == PackKnobs::Follow && fx->GetParameterCount() > 0;
    editSilently(m_model, place, [&] {
        fx->load();
        // The old defaults go in first only to be recorded for the knobs that exist now, then the
        // present values replace them. With a default of 0.5 and a knob at 0.7, renew stores 0.5
        // and the effect ends at 0.7.
        if (!follow) before.defaults.putInto(*fx);
        m_defaults.renew(place, FxState::of(*fx));
        if (!follow) before.now.putInto(*fx);
        if (needsCabinet(*fx) != neededCabinet) switchCabinetBehind(fxs, place);
    });
    // The same effect object stays in the chain, so no observer method announces this.
    emit chainChanged();
}

CFx* SoundFlowController::currentAmp() {
    for (CFx& fx : m_model.Fxs()) {
        if (isAmp(*fx.GetDescriptor())) return &fx;
    }
    return nullptr;
}

std::string SoundFlowController::currentAmpId() {
    CFx* const amp = currentAmp();
    return amp ? toUtf8(amp->GetDescriptorId()) : "";
}

// Looks at every amp in the chain, not just the first as currentAmp does, and compares ids instead
// of pointers.
bool SoundFlowController::currentAmpIs(IFxDescriptor& descriptor) {
    for (CFx& fx : m_model.Fxs()) {
        IFxDescriptor& its = *fx.GetDescriptor();
        if (isAmp(its) && its.GetId() == descriptor.GetId()) return true;
    }
    return false;
}

void SoundFlowController::OnSelectedFxChanged(int reason) {
    if (reason == kSelectedAgain) return;
    emit selectedFxChanged();
    EventManager::sharedInstance().notifyStateChanged("SigPath.ToggleSelectedFx");
}

void SoundFlowController::OnItemReplaced(int, qk::audioprocessor::AudioProcessor*) {
    emit chainChanged();
    emit fxGone();
}
void SoundFlowController::OnItemInserted(int, qk::audioprocessor::AudioProcessor*) {
    emit chainChanged();
}
void SoundFlowController::OnItemRemoved(int, qk::audioprocessor::AudioProcessor*) {
    emit chainChanged();
    emit fxGone();
}
void SoundFlowController::OnItemsExchanged(int first, int second) {
    // The records move before the signal, so that listeners who ask for defaults or the trial's
    // values get those of the new order.
    m_defaults.exchange(first, second);
    if (m_trial) m_trial->followExchange(first, second);
    emit chainChanged();
}
