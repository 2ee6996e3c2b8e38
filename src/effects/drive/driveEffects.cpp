/*
 * Builds the constant table of drive effects and hands it out as a span. A circuit pedal needs no
 * class of its own: pedal() ties one CircuitDesign from driveDesigns.h to CircuitFx and adds the
 * key and the texts. The fuzz modeler and the pedal mixer have their own classes, so their rows
 * are written out by hand. Ten entries are named constants first, because the table lists each of
 * them twice, once as it is and once through alsoAs() under a second key.
 */
#include "effects/circuit/CircuitFx.h"
#include "effects/drive/driveDesigns.h"
#include "effects/drive/fxFuzzModeler.h"
#include "effects/drive/fxOlvexPedalSideChainMixer.h"
#include "effects/families.h"

namespace {

// The design is a template argument and not an ordinary parameter, because make<CircuitFx, design>
// needs it as a constant at compile time, and a function parameter isn't one even in a constexpr
// function. Every design thus gets its own maker, and the entry needs no extra field to remember
// the circuit. A reference argument must name an object with static storage. The extern
// declaration is enough to compile; the definition is found when the program is linked, so a
// design that is declared but defined nowhere fails only then.
template <const CircuitDesign& design>
constexpr EffectEntry pedal(const char* key, const char* name, const char* kind, Figure figure) {
    // The maker is named here, not called, so filling the table builds no effect. The key, the
    // name and the kind are all plain character pointers: the compiler accepts them in any order,
    // so keep to the order of the parameters. They are stored as pointers, which is fine for the
    // string literals used here, as those last as long as the program. The flag that the pedal
    // mixer's row sets to false at its end is left at its default for every pedal made this way.
    return {key, make<CircuitFx, design>, Category::STOMP, name, kind, figure};
}

// clang-format off

constexpr EffectEntry
    kTS9 =          pedal<FxTS9>(         "Ulvo2.TS9",          "Mid Push",   "Overdrive, tight lows, singing middle", Figure::Overdrive),
    kOverdrivePro = pedal<fxOverdrivePro>("Ulvo2.OverdrivePro", "Open Push",  "Overdrive with a middle of its own",    Figure::Overdrive),
    kValveTone =    pedal<fxVoxV810ValveTone>("Ulvo2.VoxV810",  "Valve Boost", "Booster, from warm to sharp",          Figure::Boost),
    kBassDI =       pedal<fxBassDIDrive>( "Ulvo2.BassDIDrive",  "Bass Desk",  "Preamp for bass, smooth",               Figure::Overdrive),
    kBassDeluxe =   pedal<fxBassDeluxe>(  "Ulvo2.BassDeluxe",   "Bass Grit",  "Overdrive for bass, gate and blend",    Figure::Overdrive),
    kDistortion =   pedal<fxDistortionBasic>("Ulvo2.Distortion",   "Plain Bite", "Distortion, hard and even",            Figure::Distortion),
    kOctaveFuzz =   pedal<fxZvexFuzzFactory>("Ulvo2.FuzzFactory",  "Organ Fuzz", "Fuzz, an octave above, chords too",    Figure::Fuzz),
    kCleanBoost =   pedal<FxBoosterBasic>("Ulvo2.Booster",      "Clean Boost", "Booster, flat and clean",              Figure::Boost),
    kSpark =        pedal<fxSparkBooster>("Ulvo2.SparkBooster", "Shape Boost", "Booster, three voices, light grit",    Figure::Boost),
    kPSA1 =         pedal<fxPSA1>(        "Ulvo2.PSA1",         "Rack Drive", "Preamp, drive by band, with speaker",  Figure::Overdrive);

// Keys with the same ending needn't mean the same circuit. "Fuzz", "VANTLE.Fuzz" and "Ulvo2.Fuzz"
// are three designs, and so are the three keys ending in TrebleBooster; only the pairs made with
// alsoAs() share one entry. Look at the design in the angle brackets before changing a row. The
// compiler doesn't notice a key that stands here twice, so compare a new one with the whole list.
// A new pedal takes a declaration in driveDesigns.h, a definition beside its stages and a row
// here.
constexpr EffectEntry kPedals[] = {
    kTS9,          alsoAs("VANTLE.TS9", kTS9),
    kOverdrivePro, alsoAs("VANTLE.OverdrivePro", kOverdrivePro),
    pedal<fxKlonCentaur>(        "VANTLE.KlonCentaur",   "Clear Push",   "Overdrive, open and clear",           Figure::Overdrive),
    pedal<fxRMPage1Classic>(     "VANTLE.Page1Classic",  "Round Push",   "Overdrive, full and round",           Figure::Overdrive),
    pedal<fxDistortionTS9>(      "DistortionTS9",        "Grain Push",   "Overdrive, dark middle with grain",   Figure::Overdrive),
    pedal<fxOverdrive>(          "Overdrive",            "Soft Push",    "Overdrive, soft middle",              Figure::Overdrive),
    pedal<fxBKTubeDriver>(       "VANTLE.BKTubeDriver",  "Tube Push",    "Overdrive, lows and highs by hand",   Figure::Overdrive),
    pedal<fxBKTubeDriverVantle2>("Ulvo2.BKTubeDriver",   "Tube Song",    "Overdrive, a tube, thick and long",   Figure::Overdrive),
    pedal<fxKlonCentaurVantle2>( "Ulvo2.KlonCentaur",   "Twin Push",    "Overdrive beside the clean sound",    Figure::Overdrive),
    pedal<fxOverdriveBrannt>(    "OverdriveBrannt",     "Sweet Push",   "Overdrive, rich in even harmonics",   Figure::Overdrive),
    pedal<fxRMVoodooBlues>(      "VANTLE.VoodooBlues",  "Warm Push",    "Overdrive, warm and soft",            Figure::Overdrive),
    pedal<FxJHSMorningGloryV4>(  "Ulvo2.MorningGloryV4", "Glass Push",   "Overdrive, low gain, no middle hump", Figure::Overdrive),
    pedal<FxJHSMoonShineV2>(     "Ulvo2.MoonShineV2",   "Velvet Push",  "Overdrive, smooth, with clean blend", Figure::Overdrive),
    pedal<FxJHSSuperBoltV2>(     "Ulvo2.SuperBoltV2",   "Combo Growl",  "Overdrive, a small amp turned up",    Figure::Overdrive),
    pedal<FxJHSCrayon>(          "Ulvo2.Crayon",        "Desk Grit",    "Overdrive, a mixing desk run hot",    Figure::Overdrive),

    pedal<fxDistortionOCD>(      "SABdriver",            "Full Bark",    "Distortion, two voices",              Figure::Distortion),
    pedal<fxFulltoneOCD>(        "VANTLE.FulltoneOCD",   "Hard Bark",    "Distortion, hard, two voices",        Figure::Distortion),
    pedal<FxProCoRat>(           "ProCoRat",             "Raw Bite",     "Distortion, from dark to sharp",      Figure::Distortion),
    pedal<FxMetalZoneMT2>(       "MetalZoneMT2",         "Metal Carve",  "Distortion, middle at any place",     Figure::Distortion),
    pedal<fxShredMasterVantle2>( "Ulvo2.ShredMaster",    "Shred Carve",  "Distortion, high gain, with contour", Figure::Distortion),
    pedal<fxShredMaster>(        "VANTLE.ShredMaster",  "Deep Carve",   "Distortion, hollow, with a contour",  Figure::Distortion),
    pedal<fxFulltoneOCDVantle2>( "Ulvo2.FulltoneOCD",   "Open Bark",    "Distortion, open, cleans up",         Figure::Distortion),
    kDistortion,   alsoAs("VANTLE.Distortion", kDistortion),
    pedal<FxDsOne>(              "VANTLE.DsOne",        "Razor Bite",   "Distortion, hollow, cutting highs",   Figure::Distortion),
    pedal<FxDsOneVantle2>(       "Ulvo2.DsOne",         "Heavy Bite",   "Distortion, hollow, full lows",       Figure::Distortion),
    pedal<fxRMVoodoo1>(          "VANTLE.Voodoo1",      "Wide Roar",    "Distortion, wide and dynamic",        Figure::Distortion),
    pedal<fxRMVoodooAxe>(        "VANTLE.VoodooAxe",    "Lead Roar",    "Distortion near fuzz, forward middle", Figure::Distortion),
    pedal<FxJHSAngryCharlieV3>(  "Ulvo2.AngryCharlieV3", "Stack Roar",   "Distortion, a stack with three bands", Figure::Distortion),
    pedal<fxDistortionOrrel>(    "DistortionOrrel",     "Tight Roar",   "Distortion, high gain, tight lows",   Figure::Distortion),

    pedal<fxFuzz>(               "Fuzz",                 "Wool Fuzz",    "Fuzz, thick and soft",                Figure::Fuzz),
    pedal<fxFuzzBasic>(          "VANTLE.Fuzz",          "Square Fuzz",  "Fuzz, hard and dark",                 Figure::Fuzz),
    pedal<fxFuzzBasicVantle2>(   "Ulvo2.Fuzz",           "Moving Fuzz",  "Fuzz that answers to the touch",      Figure::Fuzz),
    pedal<fxHarmonixBigMuff>(    "VANTLE.HarmonixBigMuff", "Endless Fuzz", "Fuzz, long sustain, hollow middle", Figure::Fuzz),
    pedal<fxRMOctaviaClassic>(   "VANTLE.OctaviaClassic", "Wild Fuzz",   "Fuzz, bright and nasal",             Figure::Fuzz),
    pedal<fxHarmonixBigMuffVantle2>("Ulvo2.HarmonixBigMuff", "Silk Fuzz",    "Fuzz, smooth, longest sustain",       Figure::Fuzz),
    pedal<fxBigMuff>(            "GuitarMuff",          "Gravel Fuzz",  "Fuzz, rough, deep scoop",             Figure::Fuzz),
    pedal<fxRMAxis>(             "VANTLE.Axis",         "Bright Fuzz",  "Fuzz, bright and tight, cleans up",   Figure::Fuzz),
    pedal<fxRMSpitfire>(         "VANTLE.Spitfire",     "Wall Fuzz",    "Fuzz, thick, strong lows",            Figure::Fuzz),
    pedal<fxRMOctavia>(          "VANTLE.Octavia",      "Ring Fuzz",    "Fuzz that rings an octave above",     Figure::Fuzz),
    kOctaveFuzz,   alsoAs("VANTLE.FuzzFactory", kOctaveFuzz),
    {"Ulvo2.FuzzModeler", make<fxFuzzModeler>, Category::STOMP,     "Five Fuzzes",  "Fuzz, five circuits and an octave",   Figure::Fuzz},
    pedal<fxBassBigMuff>(        "BassBigMuff",         "Bass Fuzz",    "Fuzz for bass, with clean blend",     Figure::Fuzz),
    pedal<fxBrassMaster>(        "MaestroBassmaster",   "Horn Fuzz",    "Fuzz for bass, buzzing like a horn",  Figure::Fuzz),

    pedal<FxBooster>(            "Booster",              "Warm Boost",   "Booster, one knob",                   Figure::Boost),
    pedal<FxTrebleBooster>(      "VANTLE.TrebleBooster", "Treble Boost", "Booster for the highs",               Figure::Boost),
    kValveTone,    alsoAs("VANTLE.VoxV810", kValveTone),
    pedal<FxTrebleBoosterVantle2>("Ulvo2.TrebleBooster", "Edge Boost",   "Booster, upper middle with an edge",  Figure::Boost),
    pedal<FxBoosterTreble>(      "TrebleBooster",       "Thin Boost",   "Booster, clean and thin highs",       Figure::Boost),
    kCleanBoost,   alsoAs("VANTLE.Booster", kCleanBoost),
    kSpark,        alsoAs("VANTLE.SparkBooster", kSpark),

    pedal<fxSansamp>(            "Sansamp",              "Desk Drive",   "Preamp, straight into the desk",      Figure::Overdrive),
    kBassDI,       alsoAs("VANTLE.BassDIDrive", kBassDI),
    kBassDeluxe,   alsoAs("VANTLE.BassDeluxe", kBassDeluxe),
    kPSA1,         alsoAs("VANTLE.PSA1", kPSA1),

    {"OlvexPedal.SideChainMixer", make<fxOlvexPedalSideChainMixer>, Category::STOMP, "Pedal Mixer", "Stage of a pedal", Figure::Boost, false},
};
// clang-format on

}  // namespace

// The span looks straight into kPedals and copies nothing. The table has static storage, so the
// span and pointers to its entries stay valid for the whole run, and each call gives the same
// entries in the order written above. Its length comes from the array's type, so an added row
// needs no count changed. As the table is constexpr, it is ready before any code runs, and a call
// while other files still set up their globals finds it complete.
std::span<const EffectEntry> driveEffects() { return kPedals; }
