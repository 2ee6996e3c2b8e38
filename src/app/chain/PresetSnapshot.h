#pragma once

#include <string>
#include <vector>

class CFx;
class CFxs;

/// The values that the loaded preset gave to the chain: where a double tap on a knob returns.
class PresetSnapshot {
public:
    void take(const CFxs& chain);
    /// Another effect took this place.
    void renew(const CFxs& chain, int place);
    void exchange(int first, int second);
    void forget() { m_places.clear(); }

    /// The value that `fx` has now, where the preset knows none.
    float valueOf(const CFxs& chain, CFx& fx, int parameter) const;

private:
    struct Place {
        std::wstring descriptor;
        std::vector<float> parameters;
    };
    static Place placeOf(CFx& fx);

    std::vector<Place> m_places;
};
