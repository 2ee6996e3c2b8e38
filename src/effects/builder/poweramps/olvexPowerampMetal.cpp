#include "effects/builder/poweramps/powerAmpParts.h"

// Metal: drive in the power tubes as well.
using namespace stage;
// clang-format off

namespace {

enum { Topology, DriverTube, PowerTube, Master, Drive, Bias, LowResonance = 9, HighResonance };

std::wstring softClassText(float value) { return value < 0.5f ? L"Topology: Class A" : L"Topology: Class AB"; }

PowerSettings metal(std::span<const float> v) {
    return {.topology = v[Topology] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[PowerTube]), .point = v[Bias],
            .lowDb = 9.0f * turned(v[LowResonance]), .highDb = 6.0f * turned(v[HighResonance]),
            .inDb = loud(v[Drive], 18, -9), .driver = anyDriver(v[DriverTube])};
}

constexpr ParamRow kMetalControls[] = {
    stageSwitch("Topology", 0.5f, softClassText).withNames(),
    powerTubeRow("Driver Tube"), powerTubeRow("Power Tube"),
    stageKnob("Master", 0.5f), stageCentred("Drive"), stageCentred("Bias"),
    presenceRow(text::eitherOrNumber<kResonate>),
    stageKnob("Gain", 0.5f),
    spareRow(0.5f),
    stageKnob("Low Resonance", 0.5f), stageKnob("High Resonance", 0.5f),
};
constexpr Stage kMetal[] = {
    dcBlock(20), taper(0, "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<metal>), kPresenceCut.when("Presence", belowHalf), row(kSpeaker<metal>),
};

}  // namespace

constexpr BuilderDesign olvexPowerampMetal = {kMetalControls, kMetal, kPowerTube};
