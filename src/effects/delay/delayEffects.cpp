#include <vector>

#include "effects/delay/units.h"
#include "effects/families.h"

std::span<const EffectEntry> delayEffects() {
    static const std::vector<EffectEntry> all = [] {
        std::vector<EffectEntry> effects;
        for (const auto kind : {monoEchoEffects, pingPongEffects, echoModuleEffects}) {
            effects.insert(effects.end(), kind().begin(), kind().end());
        }
        return effects;
    }();
    return all;
}
