/*
 * Builds the most adjustable preamp from a control table and a stage chain, with filters before,
 * between and after two triodes. Control values reach the chain in two ways: by label for single
 * knobs, and by position through general() and lowCut(), which need several at once. The enum
 * gives those positions, so it and the table must change together.
 */
#include "dsp/envelopes/KnobTaper.h"
#include "effects/builder/preamps/preampParts.h"

// The one that can be anything.
using namespace stage;
// clang-format off

namespace {

// Places of rows in kGeneralControls, counted from 0. The jumps in the numbering pass over rows
// that are read by label only or are spare.
enum General { PreLow = 1, Point = 8, Bright, Tube1 = 11, Tube2, Gain, Count, Drive, LowCut, HighCut };

PreampSettings general(std::span<const float> v) {
    const TubeCount& count = kTubeCounts[tubeCountAt(v[Count])];
    return driven(v[Tube1], v[Tube2], count, driveDb(v[Drive]), v[Point]);
}
float lowCutHz(std::span<const float> v) {
    // Tube 2 sets how far the knob reaches: triode 1 has 245 Hz, so turned() at 0.5 gives 127.5
    // Hz. At 0 there are still 5 Hz left.
    return kTriodeVoicings[triodeAt(v[Tube2])].lowCutHz * turned(v[LowCut]) + 5.0f;
}
bool lowCut(std::span<const float> v, StageNumbers& numbers) {
    numbers = {lowCutHz(v)};
    return true;
}
float highCutHz(float knob) {
    constexpr int kEarly = 5;
    // A rising taper gain lowers the cutoff, from 15250 Hz at 0 to 1250 Hz at 1.
    return 15250.0f - 14000.0f * KnobTaper::gainAt(kEarly, knob);
}

// 0.4f widened to double is slightly more than 0.4, so it counts as bright.
constexpr bool isBright(float value) { return value > 0.4; }

std::wstring thousandths(float value) { return formatWide(L"%1.3f", value); }
std::wstring highCutText(float value) { return formatWide(L"High Cutoff: %1.1fHz", highCutHz(value)); }
// Needs every value because the cutoff shown depends on Tube 2 as well as on the knob; for other
// controls the text is empty.
std::wstring generalText(std::span<const float> v, int control) {
    return control == LowCut ? formatWide(L"Low Cutoff: %1.1fHz", lowCutHz(v)) : L"";
}

constexpr ParamRow filterSwitch(const char* label) { return stageSwitch(label, 0, text::either<text::kFilter>); }

constexpr ParamRow kGeneralControls[] = {
    filterSwitch("Pre Low On"),  bandRow("Pre Low"),
    filterSwitch("Pre Mid On"),  bandRow("Pre Mid"),
    filterSwitch("Pre High On"), bandRow("Pre High"),
    spareRow(0), spareRow(0),
    stageCentred("Bias"),
    stageSwitch("Bright", 0, text::either<text::kBright>),
    spareRow(0, thousandths),
    triodeRow("Tube 1", 0), triodeRow("Tube 2", 0),
    stageKnob("Gain", 0.5f, text::fromOne),
    stageKnob("Tubes", 0, tubeCountText),
    stageCentred("Drive"),
    stageKnob("Low Cut", 0.5f),
    stageKnob("High Cut", 0.5f, highCutText),
    filterSwitch("Low On"),  bandRow("Low"),
    filterSwitch("Mid On"),  bandRow("Mid"),
    filterSwitch("High On"), bandRow("High"),
};
// lowCut() fills in both dcBlock(0) stages with the same frequency in hertz, one before up() and
// one between the triodes. The two equal low passes in series steepen the high cut.
constexpr Stage kGeneral[] = {
    lowShelf(range("Pre Low", -15, 15), 150, 4).when("Pre Low On", notZero),
    peak(range("Pre Mid", -15, 15), 350, 1).when("Pre Mid On", notZero),
    highShelf(range("Pre High", -15, 15), 3500, 2).when("Pre High On", notZero),
    knob("Gain", &kPreampKnob),
    highShelf(pick("Bright", isBright, 3.5, -3.5), 3184, 2),
    dcBlock(0).by(lowCut),
    up(), antiAlias(),
    tube(firstTriode<general>),
    dcBlock(0).by(lowCut),
    lowPass(map("High Cut", highCutHz), 0.7),
    lowPass(map("High Cut", highCutHz), 0.7),
    tube(secondTriode<general>),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Low", -15, 15), 150, 4).when("Low On", notZero),
    peak(range("Mid", -15, 15), 700, 1).when("Mid On", notZero),
    highShelf(range("High", -15, 15), 3500, 2).when("High On", notZero),
};

}  // namespace

// The extern declaration in preampParts.h gives this constant external linkage; a constexpr object
// would otherwise stay private to its source file.
constexpr BuilderDesign olvexPreamp = {kGeneralControls, kGeneral, kTriodes, generalText};
