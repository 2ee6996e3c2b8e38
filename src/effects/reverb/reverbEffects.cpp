#include <vector>

#include "effects/families.h"
#include "effects/reverb/units.h"

std::span<const EffectEntry> reverbEffects() {
    static const std::vector<EffectEntry> all = [] {
        std::vector<EffectEntry> effects;
        for (const auto kind : {roomReverbEffects, voicedReverbEffects, acousticReverbEffects,
                                rackReverbEffects, ambientReverbEffects}) {
            effects.insert(effects.end(), kind().begin(), kind().end());
        }
        return effects;
    }();
    return all;
}
