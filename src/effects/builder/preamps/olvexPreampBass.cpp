/*
 * Shapes a bass with four tone bands, drives it through two triodes, and mixes the untouched
 * signal back in at the end. bass() reads its controls by position and feeds both triode stages,
 * while the other stages find theirs by label.
 */
#include "effects/builder/preamps/preampParts.h"

// Bass, with the clean sound beside it.
using namespace stage;
// clang-format off

namespace {

enum { Tube1 = 4, Tube2, Tubes, Drive = 9, Bias };

// Uses its own levels instead of kTubeCounts: the inputs stay at or below 0 dB before drive, and
// the output gain shrinks from 24 to 8 as they rise.
constexpr TubeCount kBassCounts[] = {{-15, -6, 24}, {-9, -6, 16}, {-3, -3, 10}, {0, 0, 8}};
// Rounds to the nearest code and clamps, so 0.002 gives row 2, shown as 3, and anything above the
// list gives row 3.
int bassCountAt(float value) { return std::clamp(toInt(1000.0 * value + 0.5), 0, 3); }
std::wstring bassCountText(float value) { return formatWide(L"Tube Stage: %d", bassCountAt(value) + 1); }
PreampSettings bass(std::span<const float> v) {
    const TubeCount& count = kBassCounts[bassCountAt(v[Tubes])];
    // The drive reaches from -3 to 9 dB, not the -6 to 6 of driveDb().
    return driven(v[Tube1], v[Tube2], count, 12.0f * turned(v[Drive]) - 3.0f, v[Bias]);
}
constexpr auto kBassCodes = makeCodes<4>();

constexpr ParamRow kBassControls[] = {
    bandRow("Bass"), bandRow("Low Mid"), bandRow("High Mid"), bandRow("Treble"),
    triodeRow("Tube 1", 0), triodeRow("Tube 2", 0),
    stageList("Tubes", 0, bassCountText, kBassCodes),
    stageSwitch("Bright", 0, text::either<text::kBright>),
    stageKnob("Gain", 0.5f), stageCentred("Drive"), stageCentred("Bias"), stageKnob("Clean", 0),
};
// keepDry() comes before the tone bands, so the Clean knob adds a signal that no band, gain or
// tube has changed.
constexpr Stage kBass[] = {
    keepDry(),
    lowShelf(range("Bass", -15, 15), 100, 2),
    peak(range("Low Mid", -15, 15), 400, 0.7),
    peak(range("High Mid", -15, 15), 800, 0.7),
    highShelf(range("Treble", -15, 15), 3500, 2),
    knob("Gain", &kPreampKnob),
    peak(6, 925, 1).when("Bright"),
    dcBlock(30),
    up(), antiAlias(),
    tube(firstTriode<bass>),
    dcBlock(30),
    tube(secondTriode<bass>),
    antiAlias(), down(),
    dcBlock(30),
    mix(1, "Clean"),
};

}  // namespace

constexpr BuilderDesign olvexPreampBass = {kBassControls, kBass, kTriodes};
