#include <vector>

#include "effects/families.h"
#include "effects/modulation/units.h"

std::span<const EffectEntry> modulationEffects() {
    static const std::vector<EffectEntry> all = [] {
        std::vector<EffectEntry> effects;
        for (const auto kind :
             {chorusEffects, flangerEffects, phaserEffects, tremoloEffects, rotaryEffects}) {
            effects.insert(effects.end(), kind().begin(), kind().end());
        }
        return effects;
    }();
    return all;
}
