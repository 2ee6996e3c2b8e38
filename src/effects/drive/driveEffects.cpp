#include "effects/circuit/CircuitFx.h"
#include "effects/drive/driveDesigns.h"
#include "effects/drive/fxFuzzModeler.h"
#include "effects/drive/fxOlvexPedalSideChainMixer.h"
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
    kBassDI =       pedal<fxBassDIDrive>( "Ulvo2.BassDIDrive",  "Bass Desk",  "Preamp for bass, smooth",               "overdrive"),
    kBassDeluxe =   pedal<fxBassDeluxe>(  "Ulvo2.BassDeluxe",   "Bass Grit",  "Overdrive for bass, gate and blend",    "overdrive"),
    kDistortion =   pedal<fxDistortionBasic>("Ulvo2.Distortion",   "Plain Bite", "Distortion, hard and even",            "distortion"),
    kOctaveFuzz =   pedal<fxZvexFuzzFactory>("Ulvo2.FuzzFactory",  "Organ Fuzz", "Fuzz, an octave above, chords too",    "fuzz"),
    kCleanBoost =   pedal<FxBoosterBasic>("Ulvo2.Booster",      "Clean Boost", "Booster, flat and clean",              "boost"),
    kSpark =        pedal<fxSparkBooster>("Ulvo2.SparkBooster", "Shape Boost", "Booster, three voices, light grit",    "boost"),
    kPSA1 =         pedal<fxPSA1>(        "Ulvo2.PSA1",         "Rack Drive", "Preamp, drive by band, with speaker",  "overdrive");

constexpr EffectEntry kPedals[] = {
    kTS9,          alsoAs("VANTLE.TS9", kTS9),
    kOverdrivePro, alsoAs("VANTLE.OverdrivePro", kOverdrivePro),
    pedal<fxKlonCentaur>(        "VANTLE.KlonCentaur",   "Clear Push",   "Overdrive, open and clear",           "overdrive"),
    pedal<fxRMPage1Classic>(     "VANTLE.Page1Classic",  "Round Push",   "Overdrive, full and round",           "overdrive"),
    pedal<fxDistortionTS9>(      "DistortionTS9",        "Grain Push",   "Overdrive, dark middle with grain",   "overdrive"),
    pedal<fxOverdrive>(          "Overdrive",            "Soft Push",    "Overdrive, soft middle",              "overdrive"),
    pedal<fxBKTubeDriver>(       "VANTLE.BKTubeDriver",  "Tube Push",    "Overdrive, lows and highs by hand",   "overdrive"),
    pedal<fxBKTubeDriverVantle2>("Ulvo2.BKTubeDriver",   "Tube Song",    "Overdrive, a tube, thick and long",   "overdrive"),
    pedal<fxKlonCentaurVantle2>( "Ulvo2.KlonCentaur",   "Twin Push",    "Overdrive beside the clean sound",    "overdrive"),
    pedal<fxOverdriveBrannt>(    "OverdriveBrannt",     "Sweet Push",   "Overdrive, rich in even harmonics",   "overdrive"),
    pedal<fxRMVoodooBlues>(      "VANTLE.VoodooBlues",  "Warm Push",    "Overdrive, warm and soft",            "overdrive"),
    pedal<FxJHSMorningGloryV4>(  "Ulvo2.MorningGloryV4", "Glass Push",   "Overdrive, low gain, no middle hump", "overdrive"),
    pedal<FxJHSMoonShineV2>(     "Ulvo2.MoonShineV2",   "Velvet Push",  "Overdrive, smooth, with clean blend", "overdrive"),
    pedal<FxJHSSuperBoltV2>(     "Ulvo2.SuperBoltV2",   "Combo Growl",  "Overdrive, a small amp turned up",    "overdrive"),
    pedal<FxJHSCrayon>(          "Ulvo2.Crayon",        "Desk Grit",    "Overdrive, a mixing desk run hot",    "overdrive"),

    pedal<fxDistortionOCD>(      "SABdriver",            "Full Bark",    "Distortion, two voices",              "distortion"),
    pedal<fxFulltoneOCD>(        "VANTLE.FulltoneOCD",   "Hard Bark",    "Distortion, hard, two voices",        "distortion"),
    pedal<FxProCoRat>(           "ProCoRat",             "Raw Bite",     "Distortion, from dark to sharp",      "distortion"),
    pedal<FxMetalZoneMT2>(       "MetalZoneMT2",         "Metal Carve",  "Distortion, middle at any place",     "distortion"),
    pedal<fxShredMasterVantle2>( "Ulvo2.ShredMaster",    "Shred Carve",  "Distortion, high gain, with contour", "distortion"),
    pedal<fxShredMaster>(        "VANTLE.ShredMaster",  "Deep Carve",   "Distortion, hollow, with a contour",  "distortion"),
    pedal<fxFulltoneOCDVantle2>( "Ulvo2.FulltoneOCD",   "Open Bark",    "Distortion, open, cleans up",         "distortion"),
    kDistortion,   alsoAs("VANTLE.Distortion", kDistortion),
    pedal<FxDsOne>(              "VANTLE.DsOne",        "Razor Bite",   "Distortion, hollow, cutting highs",   "distortion"),
    pedal<FxDsOneVantle2>(       "Ulvo2.DsOne",         "Heavy Bite",   "Distortion, hollow, full lows",       "distortion"),
    pedal<fxRMVoodoo1>(          "VANTLE.Voodoo1",      "Wide Roar",    "Distortion, wide and dynamic",        "distortion"),
    pedal<fxRMVoodooAxe>(        "VANTLE.VoodooAxe",    "Lead Roar",    "Distortion near fuzz, forward middle", "distortion"),
    pedal<FxJHSAngryCharlieV3>(  "Ulvo2.AngryCharlieV3", "Stack Roar",   "Distortion, a stack with three bands", "distortion"),
    pedal<fxDistortionOrrel>(    "DistortionOrrel",     "Tight Roar",   "Distortion, high gain, tight lows",   "distortion"),

    pedal<fxFuzz>(               "Fuzz",                 "Wool Fuzz",    "Fuzz, thick and soft",                "fuzz"),
    pedal<fxFuzzBasic>(          "VANTLE.Fuzz",          "Square Fuzz",  "Fuzz, hard and dark",                 "fuzz"),
    pedal<fxFuzzBasicVantle2>(   "Ulvo2.Fuzz",           "Moving Fuzz",  "Fuzz that answers to the touch",      "fuzz"),
    pedal<fxHarmonixBigMuff>(    "VANTLE.HarmonixBigMuff", "Endless Fuzz", "Fuzz, long sustain, hollow middle", "fuzz"),
    pedal<fxRMOctaviaClassic>(   "VANTLE.OctaviaClassic", "Wild Fuzz",   "Fuzz, bright and nasal",             "fuzz"),
    pedal<fxHarmonixBigMuffVantle2>("Ulvo2.HarmonixBigMuff", "Silk Fuzz",    "Fuzz, smooth, longest sustain",       "fuzz"),
    pedal<fxBigMuff>(            "GuitarMuff",          "Gravel Fuzz",  "Fuzz, rough, deep scoop",             "fuzz"),
    pedal<fxRMAxis>(             "VANTLE.Axis",         "Bright Fuzz",  "Fuzz, bright and tight, cleans up",   "fuzz"),
    pedal<fxRMSpitfire>(         "VANTLE.Spitfire",     "Wall Fuzz",    "Fuzz, thick, strong lows",            "fuzz"),
    pedal<fxRMOctavia>(          "VANTLE.Octavia",      "Ring Fuzz",    "Fuzz that rings an octave above",     "fuzz"),
    kOctaveFuzz,   alsoAs("VANTLE.FuzzFactory", kOctaveFuzz),
    {"Ulvo2.FuzzModeler", make<fxFuzzModeler>, "STOMP",     "Five Fuzzes",  "Fuzz, five circuits and an octave",   "fuzz"},
    pedal<fxBassBigMuff>(        "BassBigMuff",         "Bass Fuzz",    "Fuzz for bass, with clean blend",     "fuzz"),
    pedal<fxBrassMaster>(        "MaestroBassmaster",   "Horn Fuzz",    "Fuzz for bass, buzzing like a horn",  "fuzz"),

    pedal<FxBooster>(            "Booster",              "Warm Boost",   "Booster, one knob",                   "boost"),
    pedal<FxTrebleBooster>(      "VANTLE.TrebleBooster", "Treble Boost", "Booster for the highs",               "boost"),
    kValveTone,    alsoAs("VANTLE.VoxV810", kValveTone),
    pedal<FxTrebleBoosterVantle2>("Ulvo2.TrebleBooster", "Edge Boost",   "Booster, upper middle with an edge",  "boost"),
    pedal<FxBoosterTreble>(      "TrebleBooster",       "Thin Boost",   "Booster, clean and thin highs",       "boost"),
    kCleanBoost,   alsoAs("VANTLE.Booster", kCleanBoost),
    kSpark,        alsoAs("VANTLE.SparkBooster", kSpark),

    pedal<fxSansamp>(            "Sansamp",              "Desk Drive",   "Preamp, straight into the desk",      "overdrive"),
    kBassDI,       alsoAs("VANTLE.BassDIDrive", kBassDI),
    kBassDeluxe,   alsoAs("VANTLE.BassDeluxe", kBassDeluxe),
    kPSA1,         alsoAs("VANTLE.PSA1", kPSA1),

    {"OlvexPedal.SideChainMixer", make<fxOlvexPedalSideChainMixer>, "STOMP", "Pedal Mixer", "Stage of a pedal", "boost", false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> driveEffects() { return kPedals; }
