#include "app/chain/FxTrial.h"

#include <algorithm>

#include "app/chain/cabinetSwitch.h"
#include "core/text/formatWide.h"

namespace {

void switchTo(CFx& fx, bool isOn) {
    if (fx.active != isOn) SoundFlowController::toggleFx(fx);
}

}  // namespace

FxTrial::FxTrial(SoundFlowController& chain)
    : m_chain(chain), m_heard(chain.selectedFx()), m_first(chain.valuesOf(*m_heard)) {
    const CFxs& fxs = chain.model().Fxs();
    m_cabinet = cabinetBehind(fxs, chain.placeOf(*m_heard));
    m_wasCabinetOn = m_cabinet && m_cabinet->active;
    for (int i = 0; i < fxs.Count(); ++i) {
        if (cabinetBehind(fxs, i) == m_heard) m_amp = fxs.At(i);
    }
    if (m_amp) m_ampTrim = m_amp->Trim();
}

void FxTrial::put(IFxDescriptor& descriptor) {
    if (!isHere()) return;
    m_hasTried = true;
    IFxDescriptor& old = *m_heard->GetDescriptor();
    if (&old == &descriptor) return switchTo(*m_heard, true);
    if (!m_chain.isFree(descriptor)) return;
    m_values[&old] = m_chain.valuesOf(*m_heard);
    replace(descriptor, true, CabinetSwitch::Follows);
}

void FxTrial::bringBack() {
    if (!isHere() || !canGoBack()) return;
    const FxState& first = m_first.now;
    if (m_heard->GetDescriptor() != first.descriptor) {
        m_values[first.descriptor] = m_first;
        replace(*first.descriptor, first.isOn, CabinetSwitch::Stays);
    }
    switchTo(*m_heard, first.isOn);
    if (isThere(m_cabinet)) m_wasCabinetOn ? m_cabinet->ActivateFx() : m_cabinet->Deactivate();
    // They made up for the cabinet of the trial.
    m_heard->SetTrim(first.trim);
    if (isThere(m_amp)) m_amp->SetTrim(m_ampTrim);
}

bool FxTrial::isThere(const CFx* fx) const {
    return std::ranges::count(m_chain.model().Fxs().items(), fx) > 0;
}

bool FxTrial::canGoBack() const {
    const std::string id = toUtf8(m_first.now.descriptor->GetId());
    return m_hasTried && isThere(m_heard) && m_chain.model().Manager().FindDescriptor(id);
}

FxValues FxTrial::chosen(CFx& fx) const {
    FxValues values = m_chain.valuesOf(fx);
    if (!canGoBack()) return values;
    if (&fx == m_cabinet) values.now.isOn = m_wasCabinetOn;
    if (&fx == m_amp) values.now.trim = m_ampTrim;
    if (&fx != m_heard) return values;
    if (fx.GetDescriptor() != m_first.now.descriptor) return m_first;
    values.now.isOn = m_first.now.isOn;
    values.now.trim = m_first.now.trim;
    return values;
}

bool FxTrial::isHeard() const {
    return canGoBack() && !FxState::of(*m_heard).isLike(chosen(*m_heard).now);
}

void FxTrial::replace(IFxDescriptor& descriptor, bool isOn, CabinetSwitch cabinet) {
    const auto kept = m_values.find(&descriptor);
    m_chain.replaceFx(m_chain.placeOf(*m_heard), descriptor, isOn, cabinet,
                      kept == m_values.end() ? nullptr : &kept->second);
    m_heard = m_chain.selectedFx();
}
