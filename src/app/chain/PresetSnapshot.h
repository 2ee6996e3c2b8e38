#pragma once

#include <string>
#include <vector>

#include "core/formats/xml.h"

class CFx;
class CFxs;

/// The values that the loaded preset gave to the chain: where a double tap on a knob returns.
class PresetSnapshot {
public:
    void take(const CFxs& chain);
    /// Another effect took this place. It returns to the values that it has now, or to others.
    void renew(const CFxs& chain, int place);
    void renew(const CFxs& chain, int place, std::vector<float> values);
    void exchange(int first, int second);

    /// The value that `fx` has now, where the preset knows none.
    float valueOf(const CFxs& chain, CFx& fx, int parameter) const;

    /// Adds those that the chain no longer has to a preset, as the element "Defaults" below its
    /// root.
    void writeInto(XmlElement root, const CFxs& chain) const;
    /// The other way round, for the chain that was just taken.
    void readFrom(const XmlElement& root);

private:
    struct Place {
        std::wstring descriptor;
        std::vector<float> parameters;
    };
    static Place placeOf(CFx& fx);

    std::vector<Place> m_places;
};
