/*
 * Cuts lows, mids and highs by fixed amounts, drives two triodes hard, and lets the player restore
 * the bands behind them. metal() picks the levels from a table of its own, and two low passes
 * between the triodes take away highs before the second one distorts the signal again.
 */
#include "effects/builder/preamps/preampParts.h"

// Metal: the lows leave before the tubes and come back behind them.
using namespace stage;
// clang-format off

namespace {

enum { Tube1, Tube2, Tubes = 5, Drive, Bias };

// Inputs climb from 16 to 30 dB, and the falling output gain makes up for part of it.
constexpr TubeCount kMetalCounts[] = {{16, 16, 1}, {24, 24, -2}, {30, 30, -5}};
// Thresholds at 0.4 and 0.6 split the knob in three: the initial 0.5 gives row 1, with 24 dB at
// each input, which the label shows as 5.
int metalCountAt(float value) { return value < 0.4 ? 0 : value < 0.6 ? 1 : 2; }
std::wstring metalCountText(float value) { return formatWide(L"Tube Stage: %d", metalCountAt(value) + 4); }
PreampSettings metal(std::span<const float> v) {
    const TubeCount& count = kMetalCounts[metalCountAt(v[Tubes])];
    return driven(v[Tube1], v[Tube2], count, driveDb(v[Drive]), v[Bias]);
}
// Follows the range of the Mid peak in the chain, so 0.5 shows 750 Hz.
std::wstring midFreqText(float value) { return formatWide(L"%1.2fHz", 500.0f * value + 500.0f); }

constexpr ParamRow kMetalControls[] = {
    triodeRow("Tube 1", 0.5f), triodeRow("Tube 2", 0.5f),
    stageKnob("Gain", 0.5f, text::fromOne),
    stageCentred("Bite", text::fromOne), stageCentred("Presence", text::fromOne),
    stageKnob("Tubes", 0.5f, metalCountText),
    stageCentred("Drive", text::fromOne),
    stageCentred("Bias"),
    bandRow("Low"), bandRow("Mid"), stageKnob("Mid Freq", 0.5f, midFreqText), bandRow("High"),
};
// The first and the last low shelf share 150 Hz and the same third number, so Low can raise what
// the fixed 12 dB cut took away. Because the cut comes before the triodes, the bass drives them
// less.
constexpr Stage kMetal[] = {
    lowShelf(-12, 150, 4),
    peak(-6.5, 350, 1),
    highShelf(-8.5, 3500, 2),
    knob("Gain", &kPreampKnob),
    peak(range("Bite", -15, 15), 450, 1.6),
    highShelf(range("Presence", -15, 15), 2500, 1.75),
    highShelf(-3.5, 3184, 2),
    dcBlock(30),
    up(), antiAlias(),
    tube(firstTriode<metal>),
    dcBlock(30),
    lowPass(2308, 0.7),
    lowPass(2550, 0.7),
    tube(secondTriode<metal>),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Low", -15, 15), 150, 4),
    peak(range("Mid", -15, 15), range("Mid Freq", 500, 1000), 1),
    highShelf(range("High", -15, 15), 3500, 4),
};

}  // namespace

constexpr BuilderDesign olvexPreampMetal = {kMetalControls, kMetal, kNearTriodes};
