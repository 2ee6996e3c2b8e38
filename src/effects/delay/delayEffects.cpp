/*
 * Joins the families of delays into one list, built on the first call and kept, so the span stays
 * valid.
 */
#include "effects/families.h"

std::span<const EffectEntry> delayEffects() {
    static const std::vector<EffectEntry> all =
        joined({monoEchoEffects(), pingPongEffects(), echoModuleEffects(), reverseDelayEffects(),
                clippingDelayEffects(), threeHeadEffects(), drumEchoEffects(), oneTapeEffects(),
                barPatternEffects(), loopedPatternEffects(), toneStageEffects()});
    return all;
}
