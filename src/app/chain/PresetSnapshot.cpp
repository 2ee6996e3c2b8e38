/*
 * Keeps one FxState for each place of the chain, so an index here must mean the same place there.
 * take fills the list, and renew and exchange must follow each change of the chain. valueOf
 * answers from it, while write and readFrom carry the values through XML.
 */
#include "app/chain/PresetSnapshot.h"

#include <algorithm>
#include <utility>

#include "core/text/formatWide.h"
#include "engine/chain/CFxs.h"
#include "engine/presets/PresetEntry.h"

void PresetSnapshot::take(const CFxs& chain) {
    m_places.clear();
    for (CFx& fx : chain) m_places.push_back(FxState::of(fx));
}

void PresetSnapshot::renew(int place, FxState state) {
    const auto at = static_cast<std::size_t>(place);
    if (at < m_places.size()) m_places[at] = std::move(state);
}

void PresetSnapshot::exchange(int first, int second) {
    const auto count = static_cast<int>(m_places.size());
    if (std::max(first, second) >= count) return;
    std::swap(m_places[static_cast<std::size_t>(first)],
              m_places[static_cast<std::size_t>(second)]);
}

float PresetSnapshot::valueOf(const CFxs& chain, CFx& fx, int parameter) const {
    const auto& fxs = chain.items();
    const auto place = static_cast<std::size_t>(std::ranges::find(fxs, &fx) - fxs.begin());
    // An effect outside the chain gets the chain's size as its place. Comparing descriptors as
    // well keeps a stale entry from answering for another effect.
    if (place < m_places.size() && m_places[place].descriptor == fx.GetDescriptor()) {
        const auto& values = m_places[place].values;
        if (const auto known = values.find(parameter); known != values.end()) return known->second;
    }
    return fx.StoredParameter(parameter);
}

// Writes only what differs: a default of 0.5 beside a present 0.5 is left out, as take restores it
// from the loaded value. Both states must have the same parameters, or at() throws.
void PresetSnapshot::write(XmlElement defaults, const FxValues& fx) {
    FxState others = fx.defaults;
    std::erase_if(others.values,
                  [&](const auto& one) { return one.second == fx.now.values.at(one.first); });
    writeParameters(defaults.add("Fx").set("id", toUtf8(others.descriptor->GetId())), others);
}

void PresetSnapshot::readFrom(const XmlElement& root, const CFxs& chain) {
    int from = 0;
    for (const XmlElement& entry : root.child("Defaults").children()) {
        const auto id = entry.attribute("id");
        // The search goes on behind the last match, so that two of the same effect keep their own
        // values. Entries A, B, A on a chain A, A land on places 0 and 1, and B is skipped.
        int place = from;
        while (place < chain.Count() && chain.At(place)->GetName() != id) ++place;
        if (place == chain.Count()) continue;  // it isn't here any more
        from = place + 1;
        FxState others;
        readParameters(entry, others);
        auto& values = m_places[static_cast<std::size_t>(place)].values;
        for (const auto& [index, value] : others.valuesIn(*chain.At(place))) {
            if (values.contains(index)) values[index] = value;
        }
    }
}
