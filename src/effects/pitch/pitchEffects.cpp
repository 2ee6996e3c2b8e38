/*
 * Joins the tables of the pitch families, and the two guitar modellers listed here, into one list
 * of effects.
 */
#include "effects/families.h"
#include "effects/pitch/guitar/fxGuitarModeling.h"

namespace {

// clang-format off
constexpr EffectEntry kGuitars[] = {
    {"Ulvo2.GuitarModeling",       make<fxGuitarModeling, kThoroughAnalysis>, Category::MOD, "Other Guitar", "Guitar modelling, learns seven frets", Figure::GuitarBody},
    {"Ulvo2.GuitarModelingSimple", make<fxGuitarModeling, kQuickAnalysis>,    Category::MOD, "Quick Guitar", "Guitar modelling, learns four frets",  Figure::GuitarString},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> pitchEffects() {
    // Built once, at the first call, and static because the returned span must not outlive what it
    // views.
    static const auto all =
        joined({glidePedalEffects(), octaverEffects(), polyOctaverEffects(), divePedalEffects(),
                harmonizerEffects(), dividerEffects(), synthEffects(), kGuitars});
    return all;
}
