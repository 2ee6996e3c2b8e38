#include "effects/builder/olvexAmp2Cab.h"
#include "effects/families.h"

namespace {

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"olvex.cab2", make<olvexAmp2Cab>, "FILT", "Cabinet", "Speakers before two microphones", "other"},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> builderEffects() { return kEffects; }
