#include "effects/builder/olvexAmp2Cab.h"
#include "effects/builder/powerAmpParts.h"
#include "effects/builder/preampParts.h"
#include "effects/families.h"

namespace {

/// Known to amplifiers and pedals that players build, not to the picker.
template <const BuilderDesign& design>
constexpr EffectEntry stage(const char* key, const char* name, const char* category = "Amp") {
    return {key, makeBuilder<design>, category, name, "Stage of an amplifier", "other", false};
}

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"olvex.cab2", make<olvexAmp2Cab>, "FILT", "Cabinet", "Speakers before two microphones", "other"},
    stage<olvexPreamp>(      "olvex.preamp",       "Preamp"),
    stage<olvexPreampGlassy>("olvex.glassypreamp", "Glassy Preamp"),
    stage<olvexPreampBlues>( "olvex.bluespreamp",  "Blues Preamp"),
    stage<olvexPreampBass>(  "olvex.basspreamp",   "Bass Preamp"),
    stage<olvexPreampCrunch>("olvex.crunchpreamp", "Crunch Preamp"),
    stage<olvexPreampMetal>( "olvex.metalpreamp",  "Metal Preamp"),
    stage<olvexPoweramp>(      "olvex.poweramp",       "Power Amp"),
    stage<olvexPowerampCrunch>("olvex.crunchpoweramp", "Crunch Power Amp"),
    stage<olvexPowerampGlassy>("olvex.glassypoweramp", "Glassy Power Amp"),
    stage<olvexPowerampBlues>( "olvex.bluespoweramp",  "Blues Power Amp"),
    stage<olvexPowerampMetal>( "olvex.metalpoweramp",  "Metal Power Amp"),
    stage<olvexPowerampBass>(  "olvex.basspoweramp",   "Bass Power Amp"),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> builderEffects() { return kEffects; }
