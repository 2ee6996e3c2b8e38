/*
 * Runs a clean sound through two triodes, with a Bright switch that picks one of two colours and a
 * Level knob that trades drive for volume. glassy() derives the triode levels from controls read
 * by position, so the enum must follow the order of the table.
 */
#include "effects/builder/preamps/preampParts.h"

// Clean, with a choice of two colours.
using namespace stage;
// clang-format off

namespace {

enum { Tube1 = 2, Tube2, Tubes = 5, Level, Bias = 8 };

PreampSettings glassy(std::span<const float> v) {
    // The initial 0.5 takes row 1, with 16 dB at the output; only values above it take row 0.
    const TubeCount& count = kTubeCounts[v[Tubes] > 0.5f ? 0 : 1];
    // Does not use driven(), because Level changes the first input and the last output in opposite
    // directions. With turned() at 0 they get 3 and 0 dB, at 1 they get -9 and 7; the second input
    // stays as the table has it.
    return {triodeAt(v[Tube1]), triodeAt(v[Tube2]), count.firstInDb + 12.0f * (1.0f - turned(v[Level])) - 9.0f, count.secondInDb, count.secondOutDb + 7.0f * turned(v[Level]), v[Bias]};
}
std::wstring fromOneToTen(float value) { return formatWide(L"%1.1f", 9.0f * value + 1.0f); }
constexpr text::TwoTexts kOneOrTwo = {L"Tube Stage: 1", L"Tube Stage: 2"};

constexpr ParamRow kGlassyControls[] = {
    stageSwitch("Bright", 0.5f, text::either<text::kBright>),
    stageKnob("Sparkle", 0.5f, text::fineDecibels<0, 8>),
    triodeRow("Tube 1", 0.5f), triodeRow("Tube 2", 0.5f),
    stageKnob("Gain", 0.5f, fromOneToTen),
    stageSwitch("Tubes", 0.5f, text::either<kOneOrTwo>).withNames(),
    stageKnob("Level", 0.5f, fromOneToTen),
    spareRow(0.5f),
    stageCentred("Bias"),
    bandRow("Low"), bandRow("High"),
};
// With Bright off, the Sparkle shelf is left out and the 3184 Hz shelf cuts by 3.5 dB instead of
// lifting.
constexpr Stage kGlassy[] = {
    highShelf(range("Sparkle", 0, 8), 3500, 2).when("Bright"),
    knob("Gain", &kPreampKnob),
    highShelf(pick("Bright", aboveHalf, 3.5, -3.5), 3184, 2),
    dcBlock(0).by(triodeLowCut<Tube2>),
    up(), antiAlias(),
    tube(firstTriode<glassy>),
    dcBlock(0).by(triodeLowCut<Tube2>),
    tube(secondTriode<glassy>),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Low", -15, 15), 150, 4),
    highShelf(range("High", -15, 15), 3500, 4),
};

}  // namespace

constexpr BuilderDesign olvexPreampGlassy = {kGlassyControls, kGlassy, kTriodes};
