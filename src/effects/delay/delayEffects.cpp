#include "effects/delay/units.h"
#include "effects/families.h"

std::span<const EffectEntry> delayEffects() {
    static const std::vector<EffectEntry> all =
        joined({monoEchoEffects(), pingPongEffects(), echoModuleEffects()});
    return all;
}
