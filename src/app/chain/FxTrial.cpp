/*
 * Puts other effects into one place of the chain and records what stood there, with every place's
 * switch and trim, before the first of them. put makes that record, followSwitch and
 * followExchange keep it in step with the player's edits, chosen reads the sound from it, and
 * bringBack uses it up. An effect must be selected when a trial is built.
 */
#include "app/chain/FxTrial.h"

FxTrial::FxTrial(SoundFlowController& chain)
    : m_chain(chain), m_place(chain.placeOf(*chain.selectedFx())) {}

bool FxTrial::isHere() const { return m_chain.selectedFx() == &heard(); }

void FxTrial::put(IFxDescriptor& descriptor) {
    IFxDescriptor* const old = heard().GetDescriptor();
    if (!isHere() || (old != &descriptor && !m_chain.isFree(descriptor))) return;
    const FxValues values = m_chain.valuesOf(heard());
    // The record of the first put wins: after A, B and C it still holds A.
    Before before = m_before.value_or(Before{values, partsOf(m_chain.model().Fxs())});
    if (old != &descriptor) {
        m_values[old] = values;
        const auto kept = m_values.find(&descriptor);
        m_chain.replaceFx(m_place, descriptor, true, CabinetSwitch::Follows,
                          kept == m_values.end() ? nullptr : &kept->second, &before.chain);
        before.chain[std::size_t(m_place)].fx = nullptr;  // it has gone
    }
    if (!heard().active) SoundFlowController::switchFx(heard(), true);
    // Written last, which drops what followSwitch noted for the line above: switching on to listen
    // isn't the player's choice.
    m_before = before;
}

void FxTrial::bringBack() {
    if (!isHere() || !m_before) return;
    const auto [first, chain] = *std::exchange(m_before, {});
    if (heard().GetDescriptor() != first.now.descriptor) {
        m_chain.replaceFx(m_place, *first.now.descriptor, first.now.isOn, CabinetSwitch::Stays,
                          &first);
    }
    putInto(m_chain.model().Fxs(), chain);
}

void FxTrial::followSwitch(int place, bool on) {
    if (!m_before) return;
    // One that was off was only switched on to hear the others.
    const bool stays = place == m_place && !m_before->first.now.isOn;
    FxParts& chain = m_before->chain;
    if (!stays) keepLoudness(chain, [&] { chain[std::size_t(place)].isOn = on; });
}

void FxTrial::followExchange(int first, int second) {
    // A trial at 2 moves to 4 when 2 and 4 are exchanged, and stays when 0 and 1 are.
    m_place = m_place == first ? second : m_place == second ? first : m_place;
    if (!m_before) return;
    FxParts& chain = m_before->chain;
    keepLoudness(chain, [&] { std::swap(chain[std::size_t(first)], chain[std::size_t(second)]); });
}

FxValues FxTrial::chosen(CFx& fx) const {
    FxValues values = m_chain.valuesOf(fx);
    if (!m_before) return values;
    const auto& [first, chain] = *m_before;
    // With the first descriptor back in place, the knobs count as they are now.
    if (&fx == &heard() && fx.GetDescriptor() != first.now.descriptor) values = first;
    const FxPart& part = chain[std::size_t(m_chain.placeOf(fx))];
    values.now.isOn = part.isOn;
    values.now.trim = part.trim;
    return values;
}

bool FxTrial::isHeard() const { return !FxState::of(heard()).isLike(chosen(heard()).now); }
