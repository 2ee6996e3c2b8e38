#include "effects/circuit/CircuitFx.h"
#include "effects/eq/FxCryWah.h"
#include "effects/eq/FxWahHD.h"
#include "effects/eq/bandEqualisers.h"
#include "effects/families.h"

namespace {

template <const CircuitDesign& design>
constexpr EffectEntry equaliser(const char* key, const char* name, const char* kind) {
    return {key, make<CircuitFx, design>, "FILT", name, kind, "equaliser"};
}

// clang-format off
constexpr EffectEntry
    kEQ10 = equaliser<FxEQ10>("Ulvo2.EQ10", "Ten Bands",  "Equaliser, every octave"),
    kEQ4 =  equaliser<FxEQ4>( "Ulvo2.EQ4",  "Four Bands", "Equaliser, quick and broad");

constexpr EffectEntry kEffects[] = {
    kEQ10, alsoAs("VANTLE.EQ10", kEQ10),
    kEQ4,  alsoAs("VANTLE.EQ4", kEQ4),
    {"CryWah",      make<FxCryWah>, "FILT", "Cry",     "Wah pedal, sharp and simple",      "wah"},
    {"Ulvo2.WahHD", make<FxWahHD>,  "FILT", "Talking", "Wah for foot, slow wave or touch", "wah"},
    equaliser<fxAcousticEQ>("AcousticEQ", "Wood Bands",  "Equaliser for acoustic guitars"),
    equaliser<FxPostEQ>(    "PostEQ",     "Final Touch", "Equaliser with a middle to place"),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> eqEffects() { return kEffects; }
