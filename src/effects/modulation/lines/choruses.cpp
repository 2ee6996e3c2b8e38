/*
 * Describes the chorus and vibrato effects as constant tables; the sound itself is made by
 * MultiVoiceChorus. Each unit ties together the rows of a panel, the turns that lead its knobs to
 * fields of ChorusSound, and the values that sound starts from. Turns stand in the order of the
 * rows, so a row added, moved or removed needs the same done to its turn. The list at the end
 * pairs each unit with an id and display texts, and chorusEffects() hands that list out.
 */
#include "effects/families.h"
#include "effects/modulation/lines/MultiVoiceChorus.h"
#include "effects/modulation/panels.h"

namespace {

using Sound = ChorusSound;

// The flangers and phasers take their rate from kRateTurn too, so a new range there changes all
// three families.
constexpr ChorusTurn kRate = kRateTurn<Sound>;
constexpr ChorusTurn kMix = {&Sound::mix};

// Five units share this panel, so a new default moves them all. The same Depth setting means a
// different swing in each, because their turns end at different depths, from 1.6 to 3 ms.
constexpr ParamRow kRateDepthMix[] = {
    knobRow("Rate", 0.30f),
    knobRow("Depth", 0.50f),
    knobRow("Mix", 0.50f),
};

// How the waves of the voices lie to each other.
constexpr ChorusVoice kTogether[] = {{0.0f, 1.0f, 1.0f}};
// Each voice has one side to itself, so the quarter turn between the waves is heard as movement
// between the sides.
constexpr ChorusVoice kQuarterApart[] = {{0.0f, 1.0f, 0.0f}, {0.25f, 0.0f, 1.0f}};
// Half a turn mirrors a sine or a triangle: while one side's delay grows and its pitch sinks, the
// other's shrinks and its pitch rises.
constexpr ChorusVoice kOpposed[] = {{0.0f, 1.0f, 0.0f}, {0.5f, 0.0f, 1.0f}};
// clang-format off
constexpr ChorusVoice kThirds[] = {
    {0.0f, 0.82f, 0.0f}, {0.333f, 0.58f, 0.58f, 1.25f}, {0.667f, 0.0f, 0.82f},
};
// In each of the two middle columns the squares add up to 1, as 0.8 * 0.8 + 0.6 * 0.6 = 0.64 +
// 0.36, which keeps voices that are out of step about as loud as a single full one. kThirds does
// nearly the same: 0.67 + 0.34.
constexpr ChorusVoice kEnsemble[] = {
    {0.0f, 0.8f, 0.0f}, {0.25f, 0.0f, 0.8f}, {0.5f, 0.6f, 0.0f, 1.37f}, {0.75f, 0.0f, 0.6f, 1.37f},
};

constexpr ChorusTurn kAnalogTurns[] = {kRate, {&Sound::depthMs, 0.0f, 2.6f}, kMix};
constexpr ChorusUnit FxChorusAnalog = {kRateDepthMix, kAnalogTurns,
    {.delayMs = 5.5f, .highCutHz = 6500.0f, .voices = kQuarterApart}, 2};

constexpr ChorusTurn kYskTurns[] = {kRate, {&Sound::depthMs, 0.0f, 2.0f}, kMix};
// A triangle moves the delay at a constant pace, so the pitch sits at a fixed offset and flips at
// each corner; a sine would bend it smoothly.
constexpr ChorusUnit FxChorusYsk = {kRateDepthMix, kYskTurns,
    {.delayMs = 9.0f, .highCutHz = 12000.0f, .shape = Lfo::Triangle, .voices = kQuarterApart}, 2};

constexpr ChorusTurn kStereoTurns[] = {kRate, {&Sound::depthMs, 0.0f, 3.0f}, kMix};
constexpr ChorusUnit FxChorusStereo = {kRateDepthMix, kStereoTurns,
    {.delayMs = 6.5f, .highCutHz = 9000.0f, .shape = Lfo::Triangle, .voices = kOpposed}, 2};

constexpr ChorusTurn kAcousticTurns[] = {kRate, {&Sound::depthMs, 0.0f, 1.6f}, kMix};
constexpr ChorusUnit FxAcousticChorus = {kRateDepthMix, kAcousticTurns,
    {.delayMs = 13.0f, .lowCutHz = 150.0f, .highCutHz = 14000.0f, .voices = kOpposed}, 2};

constexpr ParamRow kBassRows[] = {
    knobRow("Rate", 0.25f), knobRow("Depth", 0.50f), knobRow("Low Cut", 0.40f), knobRow("Mix", 0.50f),
};
// Law::Even multiplies by the same factor for equal steps of the knob. Low Cut at its default of
// 0.40 gives 40 * 20^0.4, about 133 Hz.
constexpr ChorusTurn kBassTurns[] = {
    kRate, {&Sound::depthMs, 0.0f, 3.0f}, {&Sound::lowCutHz, 40.0f, 800.0f, Law::Even}, kMix,
};
constexpr ChorusUnit FxBassChorus = {kBassRows, kBassTurns,
    {.delayMs = 8.0f, .highCutHz = 7000.0f, .voices = kQuarterApart}, 2};

// One knob and a switch.
constexpr ParamRow kCloneRows[] = {knobRow("Rate", 0.30f), switchRow("Depth", 1.0f)};
// Depth is a switch here, so only the two ends of its range occur: 0.8 ms when off and 2.4 ms when
// on, which is the default.
constexpr ChorusTurn kClonerTurns[] = {kRate, {&Sound::depthMs, 0.8f, 2.4f}};
constexpr ChorusUnit FxChorusCloner = {kCloneRows, kClonerTurns,
    {.delayMs = 6.0f, .highCutHz = 5500.0f, .voices = kTogether}, 2};

constexpr ChorusTurn kSmallTurns[] = {kRate, {&Sound::depthMs, 1.0f, 3.2f}};
constexpr ChorusUnit FxSmallCloneChorus = {kCloneRows, kSmallTurns,
    {.delayMs = 7.5f, .highCutHz = 4800.0f, .shape = Lfo::Triangle, .voices = kTogether}, 2};
// Shares panel and turns with the unit above; the higher cut and the second voice make the
// difference.
constexpr ChorusUnit FxSmallCloneChorusVantle2 = {kCloneRows, kSmallTurns,
    {.delayMs = 7.5f, .highCutHz = 7500.0f, .shape = Lfo::Triangle, .voices = kQuarterApart}, 2};

// A chorus with one knob, or a vibrato with two.
constexpr ParamRow kCE1Rows[] = {
    knobRow("Level", 0.50f), knobRow("Intensity", 0.50f), knobRow("Depth", 0.40f), knobRow("Rate", 0.60f),
    kModeRow,
};
// Intensity sets the depth of the chorus, while Depth and Rate belong to the vibrato alone. No
// knob reaches the chorus's own speed: it stays at the rateHz of the unit.
constexpr ChorusTurn kCE1Turns[] = {
    {&Sound::level, 0.0f, 2.0f}, {&Sound::depthMs, 0.3f, 3.0f}, {&Sound::vibratoMs, 0.0f, 1.5f},
    {&Sound::vibratoHz, 0.1f, 10.0f, Law::Tapered}, {&Sound::vibrato},
};
constexpr ChorusUnit fxBossCE1Chorus = {kCE1Rows, kCE1Turns,
    {.rateHz = 0.6f, .delayMs = 5.0f, .highCutHz = 6000.0f, .shape = Lfo::Triangle, .voices = kTogether}, 2};
constexpr ChorusUnit fxBossCE1ChorusVantle2 = {kCE1Rows, kCE1Turns,
    {.rateHz = 0.8f, .delayMs = 4.5f, .highCutHz = 8000.0f, .shape = Lfo::Triangle, .voices = kOpposed}, 2};

// The numbers in evenText must match the range of the delay's turn below, or the panel shows a
// wrong time. At 0.50 both come to 4 * 7.5^0.5, about 11.0 ms.
constexpr ParamRow kRackRows[] = {
    knobRow("Rate", 0.20f), knobRow("Depth", 0.50f), knobRow("Delay", 0.50f, evenText<4, 30>), knobRow("Mix", 0.50f),
};
// The shortest delay, 4 ms, lies just above the greatest depth, 3.5 ms. Keep it so when changing
// either range: a swing wider than the delay would ask for sound that hasn't come in yet.
constexpr ChorusTurn kRackTurns[] = {
    kRate, {&Sound::depthMs, 0.0f, 3.5f}, {&Sound::delayMs, 4.0f, 30.0f, Law::Even}, kMix,
};
constexpr ChorusUnit FxStereoChorusRack = {kRackRows, kRackTurns,
    {.highCutHz = 13000.0f, .voices = kEnsemble}, 2};

constexpr ChorusTurn kTriTurns[] = {kRate, {&Sound::depthMs, 0.0f, 2.5f}, kMix};
constexpr ChorusUnit fxTriChorus = {kRateDepthMix, kTriTurns,
    {.delayMs = 10.0f, .highCutHz = 10000.0f, .voices = kThirds}, 2};

constexpr ParamRow kMod1Rows[] = {
    knobRow("Rate", 0.30f), knobRow("Depth", 0.50f), shapeRow(Lfo::Sine, 2), kSyncRow, knobRow("Mix", 0.50f),
};
// Law::Code takes the entry of a list as it is. The row offers two waveforms, codes 0 and 1, so a
// third would need both the row and this range extended.
constexpr ChorusTurn kMod1Turns[] = {
    kRate, {&Sound::depthMs, 0.0f, 3.0f}, {&Sound::shape, 0.0f, 1.0f, Law::Code}, {&Sound::sync}, kMix,
};
constexpr ChorusUnit fxOlvexMod1Chorus = {kMod1Rows, kMod1Turns,
    {.delayMs = 7.0f, .highCutHz = 10000.0f, .voices = kQuarterApart}, 2};

// Vibratos: nothing but the wet sound.
constexpr ParamRow kVibratoRows[] = {knobRow("Rate", 0.65f), knobRow("Depth", 0.40f)};
constexpr ChorusTurn kVibratoTurns[] = {kRate, {&Sound::depthMs, 0.0f, 1.5f}};
// With no dry sound beside it, the moving delay is heard as a swing in pitch, and a longer delay
// would be felt as lag.
constexpr ChorusUnit FxVibrato = {kVibratoRows, kVibratoTurns,
    {.delayMs = 3.0f, .mix = 1.0f, .highCutHz = 9000.0f, .voices = kTogether}};
constexpr ChorusUnit fxOlvexMod1Vibrato = {kVibratoRows, kVibratoTurns,
    {.delayMs = 3.0f, .mix = 1.0f, .highCutHz = 15000.0f, .shape = Lfo::Triangle, .voices = kTogether}};

// These stand apart because the list names each of them twice, once as itself and once through
// alsoAs, which gives the same effect a second id.
constexpr EffectEntry
    kWideWater =   {"Ulvo2.ChorusStereo",     make<MultiVoiceChorus, FxChorusStereo>,     Category::MOD, "Wide Water",   "Chorus, stereo",       Figure::Chorus},
    kGlassWing =   {"Ulvo2.AcousticChorus",   make<MultiVoiceChorus, FxAcousticChorus>,   Category::MOD, "Glass Wing",   "Chorus, for acoustic", Figure::Chorus},
    kDeepRipple =  {"Ulvo2.BassChorus",       make<MultiVoiceChorus, FxBassChorus>,       Category::MOD, "Deep Ripple",  "Chorus, firm lows",    Figure::Chorus},
    kStudioShine = {"Ulvo2.StereoChorusRack", make<MultiVoiceChorus, FxStereoChorusRack>, Category::MOD, "Studio Shine", "Chorus, studio",       Figure::Chorus};

// Ids that differ only in their prefix aren't always the same effect: the two SmallClone entries
// and the two CE1 entries are separate units, and only alsoAs marks a true double.
constexpr EffectEntry kEffects[] = {
    {"ChorusAnalog",      make<MultiVoiceChorus, FxChorusAnalog>,            Category::MOD, "Warm Pool",     "Chorus, dark",               Figure::Chorus},
    {"ChorusYsk",         make<MultiVoiceChorus, FxChorusYsk>,               Category::MOD, "Clear Lake",    "Chorus, bright",             Figure::Chorus},
    kWideWater, alsoAs("VANTLE.ChorusStereo", kWideWater),
    kGlassWing, alsoAs("VANTLE.AcousticChorus", kGlassWing),
    kDeepRipple, alsoAs("VANTLE.BassChorus", kDeepRipple),
    {"Cloner",            make<MultiVoiceChorus, FxChorusCloner>,            Category::MOD, "Shadow Twin",   "Chorus, one knob",           Figure::Chorus},
    {"VANTLE.SmallClone", make<MultiVoiceChorus, FxSmallCloneChorus>,        Category::MOD, "Small Twin",    "Chorus, one knob, dark",     Figure::Chorus},
    {"Ulvo2.SmallClone",  make<MultiVoiceChorus, FxSmallCloneChorusVantle2>, Category::MOD, "Bright Twin",   "Chorus, one knob, stereo",   Figure::Chorus},
    {"VANTLE.CE1",        make<MultiVoiceChorus, fxBossCE1Chorus>,           Category::MOD, "First Wave",    "Chorus and vibrato",         Figure::Chorus},
    {"Ulvo2.CE1",         make<MultiVoiceChorus, fxBossCE1ChorusVantle2>,    Category::MOD, "Second Wave",   "Chorus and vibrato, stereo", Figure::Chorus},
    kStudioShine, alsoAs("VANTLE.StereoChorusRack", kStudioShine),
    {"Ulvo2.TriChorus",   make<MultiVoiceChorus, fxTriChorus>,               Category::MOD, "Three Mirrors", "Chorus, three voices",       Figure::Chorus},
    {"OlvexMod1.Chorus",  make<MultiVoiceChorus, fxOlvexMod1Chorus>,         Category::MOD, "Tide",          "Chorus, in tempo",           Figure::Chorus},
    {"Vibrato01",         make<MultiVoiceChorus, FxVibrato>,                 Category::MOD, "Soft Shiver",   "Vibrato",                    Figure::Chorus},
    {"OlvexMod1.Vibrato", make<MultiVoiceChorus, fxOlvexMod1Vibrato>,        Category::MOD, "Clear Shiver",  "Vibrato, bright",            Figure::Chorus},
};
// clang-format on

}  // namespace

// The table lives as long as the program, so callers may keep the span.
std::span<const EffectEntry> chorusEffects() { return kEffects; }
