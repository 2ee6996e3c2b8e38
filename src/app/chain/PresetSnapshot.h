#pragma once

#include <vector>

#include "core/formats/xml.h"
#include "engine/chain/FxState.h"

class CFxs;

/// The values that the loaded preset gave to the chain: where a double tap on a knob returns.
class PresetSnapshot {
public:
    void take(const CFxs& chain);
    /// Another effect took this place. It returns to these values.
    void renew(int place, FxState state);
    void exchange(int first, int second);

    /// The value that `fx` has now, where the preset knows none.
    float valueOf(const CFxs& chain, CFx& fx, int parameter) const;

    /// Adds those that the chain no longer has to a preset, as the element "Defaults" below its
    /// root.
    void writeInto(XmlElement root, const CFxs& chain) const;
    /// The other way round, for the chain that was just taken.
    void readFrom(const XmlElement& root);

private:
    std::vector<FxState> m_places;
};
