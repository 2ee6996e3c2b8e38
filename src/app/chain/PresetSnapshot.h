#pragma once

#include <vector>

#include "core/formats/xml.h"
#include "engine/chain/FxState.h"

class CFxs;

/// How an effect is set, and what its knobs return to.
struct FxValues {
    FxState now, defaults;
};

/// The values that the loaded preset gave to the chain: where a double tap on a knob returns.
class PresetSnapshot {
public:
    void take(const CFxs& chain);
    /// Another effect took this place. It returns to these values.
    void renew(int place, FxState state);
    void exchange(int first, int second);

    /// The value that `fx` has now, where the preset knows none.
    float valueOf(const CFxs& chain, CFx& fx, int parameter) const;

    /// Adds those that an effect no longer has to "Defaults", an element below a preset's root that
    /// tells of each effect.
    static void write(XmlElement defaults, const FxValues& fx);
    /// The other way round, for the chain that was just taken.
    void readFrom(const XmlElement& root, const CFxs& chain);

private:
    std::vector<FxState> m_places;
};
