/*
 * Joins the five families' lists at the first call; later calls reuse that list.
 */
#include "effects/families.h"

std::span<const EffectEntry> modulationEffects() {
    static const std::vector<EffectEntry> all = joined(
        {chorusEffects(), flangerEffects(), phaserEffects(), tremoloEffects(), rotaryEffects()});
    return all;
}
