/*
 * Joins the tables of nine reverb families into one list, built at the first call and kept from
 * then on.
 */
#include "effects/families.h"

std::span<const EffectEntry> reverbEffects() {
    static const std::vector<EffectEntry> all =
        joined({roomReverbEffects(), voicedReverbEffects(), acousticReverbEffects(),
                rackReverbEffects(), ambientReverbEffects(), masteringReverbEffects(),
                plainSpringEffects(), springReverbEffects(), tankReverbEffects()});
    return all;
}
