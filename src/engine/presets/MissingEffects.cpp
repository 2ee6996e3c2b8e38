/*
 * Sets aside the Fx entries that have no descriptor and later inserts them where they were.
 * m_entries and m_places run in parallel: entry i belongs at m_places[i].
 */
#include "engine/presets/MissingEffects.h"

#include <algorithm>

#include "engine/presets/PresetEntry.h"

MissingEffects::MissingEffects(const XmlDocument& preset, IFxDescriptorProvider& provider) {
    const std::vector<XmlElement> entries = presetElements(preset);
    for (std::size_t place = 0; place < entries.size(); ++place) {
        const XmlElement& entry = entries[place];
        if (entry.name() != "Fx" || descriptorOf(entry, provider)) continue;
        m_entries.root().insertCopy(m_places.size(), entry);
        m_places.push_back(place);
    }
}

bool MissingEffects::hasArrived(IFxDescriptorProvider& provider) const {
    return std::ranges::any_of(m_entries.root().children(), [&](const XmlElement& entry) {
        return descriptorOf(entry, provider) != nullptr;
    });
}

void MissingEffects::writeInto(XmlDocument& preset) const {
    XmlElement all = preset.root().child("Fxs");
    const std::vector<XmlElement> entries = m_entries.root().children();
    // Ascending order makes the old places fit: if 1 and 3 are missing out of five, 1 goes in
    // first, and 3 then counts it already.
    for (std::size_t i = 0; i < entries.size(); ++i) all.insertCopy(m_places[i], entries[i]);
}
