#include "effects/circuit/CircuitFx.h"
#include "effects/drive/driveDesigns.h"
#include "effects/families.h"

namespace {

template <const CircuitDesign& design>
constexpr EffectEntry pedal(const char* key, const char* name, const char* kind,
                            const char* figure) {
    return {key, make<CircuitFx, design>, "STOMP", name, kind, figure};
}

// clang-format off
constexpr EffectEntry
    kTS9 =          pedal<FxTS9>(         "Ulvo2.TS9",          "Mid Push",   "Overdrive, tight lows, singing middle", "overdrive"),
    kOverdrivePro = pedal<fxOverdrivePro>("Ulvo2.OverdrivePro", "Open Push",  "Overdrive with a middle of its own",    "overdrive"),
    kValveTone =    pedal<fxVoxV810ValveTone>("Ulvo2.VoxV810",  "Valve Boost", "Booster, from warm to sharp",          "boost"),
    kBassDI =       pedal<fxBassDIDrive>( "Ulvo2.BassDIDrive",  "Bass Desk",  "Bass preamp for a desk, smooth",        "overdrive"),
    kBassDeluxe =   pedal<fxBassDeluxe>(  "Ulvo2.BassDeluxe",   "Bass Grit",  "Bass overdrive with gate and blend",    "overdrive");

constexpr EffectEntry kPedals[] = {
    kTS9,          alsoAs("VANTLE.TS9", kTS9),
    kOverdrivePro, alsoAs("VANTLE.OverdrivePro", kOverdrivePro),
    pedal<fxKlonCentaur>(        "VANTLE.KlonCentaur",   "Clear Push",   "Overdrive, open and clear",           "overdrive"),
    pedal<fxRMPage1Classic>(     "VANTLE.Page1Classic",  "Round Push",   "Overdrive, full and round",           "overdrive"),
    pedal<fxDistortionTS9>(      "DistortionTS9",        "Grain Push",   "Overdrive, dark middle with grain",   "overdrive"),
    pedal<fxOverdrive>(          "Overdrive",            "Soft Push",    "Overdrive, soft middle",              "overdrive"),
    pedal<fxBKTubeDriver>(       "VANTLE.BKTubeDriver",  "Tube Push",    "Overdrive, lows and highs by hand",   "overdrive"),
    pedal<fxBKTubeDriverVantle2>("Ulvo2.BKTubeDriver",   "Tube Song",    "Tube overdrive, thick and long",      "overdrive"),

    pedal<fxDistortionOCD>(      "SABdriver",            "Full Bark",    "Distortion, two voices",              "distortion"),
    pedal<fxFulltoneOCD>(        "VANTLE.FulltoneOCD",   "Hard Bark",    "Hard distortion, two voices",         "distortion"),
    pedal<FxProCoRat>(           "ProCoRat",             "Raw Bite",     "Distortion, from dark to sharp",      "distortion"),
    pedal<FxMetalZoneMT2>(       "MetalZoneMT2",         "Metal Carve",  "Distortion, middle at any place",     "distortion"),
    pedal<fxShredMasterVantle2>( "Ulvo2.ShredMaster",    "Shred Carve",  "High gain distortion with a contour", "distortion"),

    pedal<fxFuzz>(               "Fuzz",                 "Wool Fuzz",    "Fuzz, thick and soft",                "fuzz"),
    pedal<fxFuzzBasic>(          "VANTLE.Fuzz",          "Square Fuzz",  "Fuzz, hard and dark",                 "fuzz"),
    pedal<fxFuzzBasicVantle2>(   "Ulvo2.Fuzz",           "Moving Fuzz",  "Fuzz that answers to the touch",      "fuzz"),
    pedal<fxHarmonixBigMuff>(    "VANTLE.HarmonixBigMuff", "Endless Fuzz", "Fuzz, long sustain, hollow middle", "fuzz"),
    pedal<fxRMOctaviaClassic>(   "VANTLE.OctaviaClassic", "Wild Fuzz",   "Fuzz, bright and nasal",             "fuzz"),

    pedal<FxBooster>(            "Booster",              "Warm Boost",   "Booster, one knob",                   "boost"),
    pedal<FxTrebleBooster>(      "VANTLE.TrebleBooster", "Treble Boost", "Booster for the highs",               "boost"),
    kValveTone,    alsoAs("VANTLE.VoxV810", kValveTone),

    pedal<fxSansamp>(            "Sansamp",              "Desk Drive",   "Preamp, straight into the desk",      "overdrive"),
    kBassDI,       alsoAs("VANTLE.BassDIDrive", kBassDI),
    kBassDeluxe,   alsoAs("VANTLE.BassDeluxe", kBassDeluxe),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> driveEffects() { return kPedals; }
