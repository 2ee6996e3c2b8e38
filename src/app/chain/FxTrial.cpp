#include "app/chain/FxTrial.h"

FxTrial::FxTrial(SoundFlowController& chain)
    : m_chain(chain), m_place(chain.placeOf(*chain.selectedFx())) {}

bool FxTrial::isHere() const { return m_chain.selectedFx() == &heard(); }

void FxTrial::put(IFxDescriptor& descriptor) {
    IFxDescriptor* const old = heard().GetDescriptor();
    if (!isHere() || (old != &descriptor && !m_chain.isFree(descriptor))) return;
    std::map<int, FxValues> before;
    for (CFx& fx : m_chain.model().Fxs()) before[m_chain.placeOf(fx)] = m_chain.valuesOf(fx);
    if (old == &descriptor) {
        SoundFlowController::switchFx(heard(), true);
    } else {
        m_values[old] = before.at(m_place);
        const auto kept = m_values.find(&descriptor);
        m_chain.replaceFx(m_place, descriptor, true, CabinetSwitch::Follows,
                          kept == m_values.end() ? nullptr : &kept->second);
    }
    for (const auto& [place, was] : before) {
        const FxState now = FxState::of(*m_chain.model().Fxs().At(place));
        if (!now.isLike(was.now)) m_before.try_emplace(place, was);
    }
}

void FxTrial::bringBack() {
    if (!isHere()) return;
    const FxValues first = chosen(heard());
    std::map<int, FxState> chain;
    for (CFx& fx : m_chain.model().Fxs()) chain[m_chain.placeOf(fx)] = chosen(fx).now;
    m_before.clear();
    if (heard().GetDescriptor() != first.now.descriptor) {
        m_chain.replaceFx(m_place, *first.now.descriptor, first.now.isOn, CabinetSwitch::Stays,
                          &first);
    }
    for (const auto& [place, state] : chain) {
        CFx& fx = *m_chain.model().Fxs().At(place);
        state.isOn ? fx.ActivateFx() : fx.Deactivate();
        fx.SetTrim(state.trim);
    }
}

void FxTrial::follow(int first, int second) {
    const auto now = [&](int place) {
        return place == first ? second : place == second ? first : place;
    };
    m_place = now(m_place);
    for (auto& [place, was] : std::exchange(m_before, {})) m_before[now(place)] = was;
}

FxValues FxTrial::chosen(CFx& fx) const {
    FxValues values = m_chain.valuesOf(fx);
    const auto before = m_before.find(m_chain.placeOf(fx));
    if (before == m_before.end()) return values;
    const FxState& then = before->second.now;
    // Who switches it off meanwhile, as with a foot, means its place.
    const bool isOff = &fx == &heard() && !fx.active && m_chain.noteOn(fx).isEmpty();
    if (fx.GetDescriptor() != then.descriptor) values = before->second;
    values.now.isOn = then.isOn && !isOff;
    values.now.trim = then.trim;
    return values;
}

bool FxTrial::isHeard() const { return !FxState::of(heard()).isLike(chosen(heard()).now); }
