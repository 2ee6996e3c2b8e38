/*
 * Describes the phasers and vibes as constant tables for AllpassPhaser. A unit joins panel rows,
 * the turns that lead them to fields of PhaserSound, in the same order, and the values that no
 * knob sets. Vibes differ from phasers only in their data: they switch the lamp on and spread the
 * stages over several frequencies. phaserEffects() hands out the list.
 */
#include "effects/families.h"
#include "effects/modulation/panels.h"
#include "effects/modulation/phase/AllpassPhaser.h"

namespace {

using Sound = PhaserSound;

constexpr PhaserTurn kRate = kRateTurn<Sound>;

// clang-format off
constexpr ParamRow kSpeedRow[] = {knobRow("Speed", 0.20f)};
constexpr PhaserTurn kSpeedTurn[] = {kRate};
// The one knob sets the rate; width and feedback stay as given here.
constexpr PhaserUnit FxOrangePhaser = {kSpeedRow, kSpeedTurn,
    {.middleHz = 560.0f, .octaves = 1.6f, .feedback = 0.2f}};

constexpr ParamRow kRateDepthFeedback[] = {
    knobRow("Rate", 0.20f), knobRow("Depth", 0.70f), knobRow("Feedback", 0.40f),
};
// The feedback stops below 1, as everywhere in these tables: AllpassPhaser scales the wet sound by
// the root of 1 - f * f, which would silence it at 1.
constexpr PhaserTurn kPhaserTurns[] = {kRate, {&Sound::octaves, 0.0f, 2.0f}, {&Sound::feedback, 0.0f, 0.85f}};
constexpr PhaserUnit FxPhaser = {kRateDepthFeedback, kPhaserTurns, {.middleHz = 700.0f}};

constexpr PhaserTurn kMutronTurns[] = {kRate, {&Sound::octaves, 0.0f, 1.8f}, {&Sound::feedback, 0.0f, 0.90f}};
// Three pairs make six stages and so three notches, one more than the default four stages give.
constexpr PhaserUnit fxMutronPhaserII = {kRateDepthFeedback, kMutronTurns,
    {.middleHz = 950.0f, .pairs = 3.0f, .shape = Lfo::Triangle}};

// Code 0 reads 2 stages and code 5 reads 12; codes beyond that are held to these ends.
std::wstring stagesText(float value) { return formatWide(L"%d", 2 * std::clamp(codeIndex(value), 0, 5) + 2); }
constexpr ParamRow kProRows[] = {
    knobRow("Rate", 0.20f), knobRow("Depth", 0.70f), knobRow("Feedback", 0.40f),
    listRow("Stages", 1, stagesText, 6), knobRow("Mix", 0.50f), kSyncRow,
};
// Pairs start at 1 while codes start at 0, so the default code 1 means two pairs, the 4 stages
// that stagesText shows. The range, the text and the six entries of the row have to agree.
template <float Feedback>
constexpr PhaserTurn kProTurns[] = {
    kRate, {&Sound::octaves, 0.0f, 2.2f}, {&Sound::feedback, 0.0f, Feedback},
    {&Sound::pairs, 1.0f, 6.0f, Law::Code}, {&Sound::mix}, {&Sound::sync},
};
constexpr PhaserUnit FxPhaserPro = {kProRows, kProTurns<0.90f>, {.middleHz = 800.0f}};
// Negative feedback lifts the sound where the stages together turn the phase by half, which is
// where the positive kind holds it down.
constexpr PhaserUnit fxOlvexMod1Phaser = {kProRows, kProTurns<-0.90f>,
    {.middleHz = 650.0f, .shape = Lfo::Triangle}};

constexpr ParamRow kMoogRows[] = {
    knobRow("Sweep", 0.50f), knobRow("Resonance", 0.40f), knobRow("Rate", 0.15f), knobRow("Amount", 0.60f),
    switchRow("Stages", 0.0f, [](float value) -> std::wstring { return value > 0.5f ? L"12" : L"6"; }).withNames(),
};
// The switch picks 3 or 6 pairs, which the panel names as 6 or 12 stages. Sweep at 0.50 sets 120 *
// 40^0.5, about 759 Hz. At the top, 4800 Hz swept up by 2.5 octaves passes 27 kHz, and
// AllpassPhaser::plan() then holds the stages at 0.45 of the sample rate.
constexpr PhaserTurn kMoogTurns[] = {
    {&Sound::middleHz, 120.0f, 4800.0f, Law::Even}, {&Sound::feedback, 0.0f, 0.92f}, kRate,
    {&Sound::octaves, 0.0f, 2.5f}, {&Sound::pairs, 3.0f, 6.0f},
};
// Nothing is given here because the knobs and the switch set all that differs from the defaults of
// PhaserSound.
constexpr PhaserUnit fxMoogMF103Phaser = {kMoogRows, kMoogTurns, {}};

// Vibes: four cells around one lamp, each with a capacitor of its own.
constexpr std::array<float, 4> kCapacitors = {0.313f, 0.0214f, 10.0f, 1.0f};
constexpr ParamRow kVibeRows[] = {
    knobRow("Volume", 0.50f), knobRow("Intensity", 0.70f), knobRow("Speed", 0.35f),
    kModeRow,
};
// The mode works through the mix: 0.5 for the chorus has dry and wet equally loud, so they cancel
// in places, while 1 for the vibrato leaves only the wet sound, whose moving phase is heard as
// pitch.
constexpr PhaserTurn kVibeTurns[] = {
    {&Sound::level, 0.0f, 2.0f}, {&Sound::octaves, 0.0f, 2.3f}, kRate, {&Sound::mix, 0.5f, 1.0f},
};
// The default two pairs make four stages, one for each capacitor. Around 330 Hz they are centred
// near 103, 7, 3300 and 330 Hz, too far apart for the even notches of a phaser.
constexpr PhaserUnit FxUniVibe = {kVibeRows, kVibeTurns,
    {.middleHz = 330.0f, .lamp = 1.0f, .spread = kCapacitors}};
constexpr PhaserUnit FxUnivoxUniVibe = {kVibeRows, kVibeTurns,
    {.middleHz = 260.0f, .lamp = 1.0f, .spread = kCapacitors}};
// Of the three units with this panel, only this one feeds back.
constexpr PhaserUnit FxUnivoxUniVibeVantle2 = {kVibeRows, kVibeTurns,
    {.middleHz = 420.0f, .feedback = 0.25f, .lamp = 1.0f, .spread = kCapacitors}};

constexpr ParamRow kMicroRows[] = {knobRow("Intensity", 0.70f), knobRow("Speed", 0.35f)};
// Intensity comes first here, unlike in kVibeRows, where Volume leads; the order has to follow
// kMicroRows. With no mode switch, the mix stays where the unit puts it.
constexpr PhaserTurn kMicroTurns[] = {{&Sound::octaves, 0.0f, 2.0f}, kRate};
// The small ones have cells and lamps of their own. A quick little bulb, and cells in two pairs:
constexpr PhaserUnit FxMicroVibe = {kMicroRows, kMicroTurns,
    {.middleHz = 480.0f, .lamp = 1.0f, .glowSeconds = 0.003f, .fadeSeconds = 0.008f, .spread = {0.45f, 0.45f, 3.2f, 3.2f}}};
// A thick filament that throbs, over low cells:
constexpr PhaserUnit FxVoodooMicroVibe = {kMicroRows, kMicroTurns,
    {.middleHz = 290.0f, .mix = 0.6f, .lamp = 1.0f, .glowSeconds = 0.02f, .fadeSeconds = 0.1f, .spread = {0.2f, 0.5f, 1.1f, 2.2f}}};
// A lamp that flares up and sinks slowly, over high cells:
constexpr PhaserUnit FxVoodooMicroVibeVantle2 = {kMicroRows, kMicroTurns,
    {.middleHz = 620.0f, .feedback = 0.2f, .lamp = 1.0f, .glowSeconds = 0.004f, .fadeSeconds = 0.06f, .spread = {0.6f, 1.5f, 3.5f, 7.0f}}};

// Named here because the list needs each of them twice: as itself and as the source of its second
// id.
constexpr EffectEntry
    kOrangePeel =   {"Ulvo2.OrangePhaser",    make<AllpassPhaser, FxOrangePhaser>,    Category::MOD, "Orange Peel",   "Phaser, one knob",     Figure::Phaser},
    kVelvetSpiral = {"Ulvo2.MutronPhaserII",  make<AllpassPhaser, fxMutronPhaserII>,  Category::MOD, "Velvet Spiral", "Phaser, six stages",   Figure::Phaser},
    kSpiralStair =  {"Ulvo2.PhaserPro",       make<AllpassPhaser, FxPhaserPro>,       Category::MOD, "Spiral Stair",  "Phaser, all controls", Figure::Phaser},
    kTwelveSteps =  {"Ulvo2.MoogMF103Phaser", make<AllpassPhaser, fxMoogMF103Phaser>, Category::MOD, "Twelve Steps",  "Phaser, resonant",     Figure::Phaser};

// UniVibe, with or without a prefix, names three different units, and so do MiniVibe and the two
// MicroVibe ids; they aren't doubles made by alsoAs.
constexpr EffectEntry kEffects[] = {
    kOrangePeel, alsoAs("VANTLE.OrangePhaser", kOrangePeel),
    {"Phaser",           make<AllpassPhaser, FxPhaser>,                 Category::MOD, "Slow Spiral",   "Phaser",                  Figure::Phaser},
    kVelvetSpiral, alsoAs("VANTLE.MutronPhaserII", kVelvetSpiral),
    kSpiralStair, alsoAs("VANTLE.PhaserPro", kSpiralStair),
    {"OlvexMod1.Phaser", make<AllpassPhaser, fxOlvexMod1Phaser>,        Category::MOD, "Hollow Spiral", "Phaser, hollow",          Figure::Phaser},
    kTwelveSteps, alsoAs("VANTLE.MoogMF103Phaser", kTwelveSteps),
    {"UniVibe",          make<AllpassPhaser, FxUniVibe>,                Category::MOD, "Lamp Glow",     "Vibe",                    Figure::Phaser},
    {"VANTLE.UniVibe",   make<AllpassPhaser, FxUnivoxUniVibe>,          Category::MOD, "Old Lamp",      "Vibe, dark",              Figure::Phaser},
    {"Ulvo2.UniVibe",    make<AllpassPhaser, FxUnivoxUniVibeVantle2>,   Category::MOD, "New Lamp",      "Vibe, bright",            Figure::Phaser},
    {"MiniVibe",         make<AllpassPhaser, FxMicroVibe>,              Category::MOD, "Candle",        "Vibe, two knobs",         Figure::Phaser},
    {"VANTLE.MicroVibe", make<AllpassPhaser, FxVoodooMicroVibe>,        Category::MOD, "Dark Candle",   "Vibe, two knobs, deep",   Figure::Phaser},
    {"Ulvo2.MicroVibe",  make<AllpassPhaser, FxVoodooMicroVibeVantle2>, Category::MOD, "Bright Candle", "Vibe, two knobs, bright", Figure::Phaser},
};
// clang-format on

}  // namespace

// The span points into a constant table, so it stays valid throughout the run.
std::span<const EffectEntry> phaserEffects() { return kEffects; }
