#pragma once

#include <vector>

#include "core/formats/xml.h"

class IFxDescriptorProvider;

/// The entries of a preset whose effect or pack isn't here. They aren't played, but kept as they
/// were read, so that nothing is lost when the chain is saved.
class MissingEffects {
public:
    MissingEffects() = default;
    /// Of a preset that readPreset has accepted.
    MissingEffects(const XmlDocument& preset, IFxDescriptorProvider& provider);

    int count() const { return static_cast<int>(m_places.size()); }
    /// Whether one of them is here by now, such as an amp that was just opened.
    bool hasArrived(IFxDescriptorProvider& provider) const;
    /// Puts them back at their places, among the effects that `preset` holds.
    void writeInto(XmlDocument& preset) const;

private:
    XmlDocument m_entries{"Fxs"};
    std::vector<std::size_t> m_places;
};
