/*
 * Describes the tremolos, the panner, the ring modulators and the note fader as constant tables
 * and lists them as effects. A unit joins panel rows, a turn for each row and the parts of the
 * sound that differ from the defaults. UnitFx finds a turn by the index of its row, so both must
 * keep the same order. An effect copies the sound but only points at the turns, so the tables must
 * outlive it.
 */
#include "effects/families.h"
#include "effects/modulation/gain/AutoSwell.h"
#include "effects/modulation/gain/GainModulator.h"
#include "effects/modulation/gain/RingModulator.h"
#include "effects/modulation/panels.h"

namespace {

using Sound = TremoloSound;

constexpr TremoloTurn kRate = kRateTurn<Sound>;
constexpr TremoloTurn kDepth = {&Sound::depth};
// Stops at 5, to go with the 6 in the shape rows below: at() clamps a higher code to 5.
constexpr TremoloTurn kShape = {&Sound::shape, 0.0f, 5.0f, Law::Code};

// clang-format off
constexpr ParamRow kDepthSpeed[] = {knobRow("Depth", 0.60f), knobRow("Speed", 0.60f)};
constexpr TremoloTurn kDepthSpeedTurns[] = {kDepth, kRate};
constexpr TremoloUnit FxTremolo = {kDepthSpeed, kDepthSpeedTurns, {}};
constexpr TremoloUnit FxTremoloTremulator = {kDepthSpeed, kDepthSpeedTurns, {.shape = Lfo::Triangle}};
// The sine climbs for 12% of its period and falls for the other 88%. The lamp deepens the middle
// of the curve: a valley of 0.5 becomes 0.75.
constexpr TremoloUnit FxDemeterTremulatorTremolo = {kDepthSpeed, kDepthSpeedTurns, {.lamp = 1.0f, .rise = 0.12f}};

constexpr ParamRow kStereoRows[] = {
    knobRow("Depth", 0.60f), knobRow("Speed", 0.50f), shapeRow(Lfo::Sine, 6), knobRow("Phase", 1.00f, halfTurnText),
};
// At the top of Phase the right side is half a period ahead, so with a sine one side is loudest
// while the other is quietest.
constexpr TremoloTurn kStereoTurns[] = {kDepth, kRate, kShape, {&Sound::apart, 0.0f, 0.5f}};
constexpr TremoloUnit FxTremoloStereo = {kStereoRows, kStereoTurns, {}, 2};

// The names go with kRatios in GainModulator: 1, 2, 3 and 4 waves for one of the rate knob's. The
// clamp keeps the index inside the list.
std::wstring ratioText(float value) {
    constexpr const wchar_t* kNotes[] = {L"1/4", L"1/8", L"1/8t", L"1/16"};
    return kNotes[std::clamp(codeIndex(value), 0, 3)];
}
constexpr ParamRow kKodiakRows[] = {
    knobRow("Volume", 0.50f), knobRow("Mix", 0.80f), centredRow("Tone"), knobRow("Speed", 0.40f),
    listRow("Ratio", 0, ratioText, 4), shapeRow(Lfo::Sine, 6),
};
// Half of the way gives a level of 1, and a tone of 0, which leaves both bands alike.
constexpr TremoloTurn kKodiakTurns[] = {
    {&Sound::level, 0.0f, 2.0f}, {&Sound::mix}, {&Sound::tone, -1.0f, 1.0f}, kRate,
    {&Sound::ratio, 0.0f, 3.0f, Law::Code}, kShape,
};
// The depth is multiplied by the mix, so with 1 here the Mix knob alone sets it.
constexpr TremoloUnit FxJHSKodiak = {kKodiakRows, kKodiakTurns, {.depth = 1.0f}};

constexpr ParamRow kMod2Rows[] = {
    knobRow("Depth", 0.60f), knobRow("Speed", 0.50f), shapeRow(Lfo::Sine, 6), kSyncRow,
};
constexpr TremoloTurn kMod2Turns[] = {kDepth, kRate, kShape, {&Sound::sync}};
constexpr TremoloUnit fxOlvexMod2Tremolo = {kMod2Rows, kMod2Turns, {}};

constexpr ParamRow kPanRows[] = {
    knobRow("Rate", 0.30f), knobRow("Depth", 0.70f), shapeRow(Lfo::Sine, 6), kSyncRow,
};
constexpr TremoloTurn kPanTurns[] = {kRate, kDepth, kShape, {&Sound::sync}};
constexpr TremoloUnit fxOlvexMod2Pan = {kPanRows, kPanTurns, {.pans = 1.0f}, 2};

constexpr ParamRow kRingRows[] = {
    knobRow("Frequency", 0.60f, evenHzText<8, 4000>), knobRow("LFO Rate", 0.30f), knobRow("Amount", 0.0f),
    knobRow("Mix", 0.50f),
};
// The same way multiplies the carrier by the same ratio: half of it gives 8 * sqrt(500), about 179
// Hz. The row's text names the same limits, so change both together.
constexpr Turn<RingSound> kRingTurns[] = {
    {&RingSound::carrierHz, 8.0f, 4000.0f, Law::Even}, kRateTurn<RingSound>,
    {&RingSound::octaves, 0.0f, 1.5f}, {&RingSound::mix},
};
constexpr RingUnit FxMoogRingModulator = {kRingRows, kRingTurns, {}};
constexpr RingUnit fxOlvexMod2RingMod = {kRingRows, kRingTurns, {.shape = Lfo::Triangle, .isSquare = true}};

constexpr ParamRow kSwellRows[] = {knobRow("Sensitivity", 0.60f), knobRow("Attack", 0.40f, evenText<30, 3000>)};
constexpr Turn<SwellSound> kSwellTurns[] = {
    {&SwellSound::threshold, 0.1f, 0.001f, Law::Even}, {&SwellSound::attackSeconds, 0.03f, 3.0f, Law::Even},
};
constexpr SwellUnit fxOlvexMod2AutoSwell = {kSwellRows, kSwellTurns, {}};

// These have names because each is listed twice below, the second time through alsoAs() with
// another identifier.
constexpr EffectEntry
    kSoftPulse = {"Ulvo2.Tremulator",        make<GainModulator, FxDemeterTremulatorTremolo>, Category::MOD, "Soft Pulse", "Tremolo, lopsided", Figure::Tremolo},
    kTwoHearts = {"Ulvo2.TremoloStereo",     make<GainModulator, FxTremoloStereo>,            Category::MOD, "Two Hearts", "Tremolo, stereo",  Figure::Tremolo},
    kIronBell =  {"Ulvo2.MoogRingModulator", make<RingModulator, FxMoogRingModulator>,        Category::MOD, "Iron Bell",  "Ring modulator",   Figure::Other};

constexpr EffectEntry kEffects[] = {
    {"Tremolo",             make<GainModulator, FxTremolo>,           Category::MOD, "Pulse",        "Tremolo",                 Figure::Tremolo},
    {"Tremolator",          make<GainModulator, FxTremoloTremulator>, Category::MOD, "Firm Pulse",   "Tremolo, even",           Figure::Tremolo},
    kSoftPulse, alsoAs("VANTLE.Tremulator", kSoftPulse),
    kTwoHearts, alsoAs("VANTLE.TremoloStereo", kTwoHearts),
    {"Ulvo2.Kodiak",        make<GainModulator, FxJHSKodiak>,         Category::MOD, "Bear Step",    "Tremolo, rhythmic",       Figure::Tremolo},
    {"OlvexMod2.Tremolo",   make<GainModulator, fxOlvexMod2Tremolo>,  Category::MOD, "Beat Pulse",   "Tremolo, in tempo",       Figure::Tremolo},
    {"OlvexMod2.Pan",       make<GainModulator, fxOlvexMod2Pan>,      Category::MOD, "Side To Side", "Panner",                  Figure::Tremolo},
    kIronBell, alsoAs("VANTLE.MoogRingModulator", kIronBell),
    {"OlvexMod2.RingMod",   make<RingModulator, fxOlvexMod2RingMod>,  Category::MOD, "Glass Bell",   "Ring modulator, buzzing", Figure::Other},
    {"OlvexMod2.AutoSwell", make<AutoSwell, fxOlvexMod2AutoSwell>,    Category::MOD, "Bow Hand",     "Fades notes in",          Figure::Boost},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> tremoloEffects() { return kEffects; }
