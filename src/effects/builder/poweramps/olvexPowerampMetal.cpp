#include "effects/builder/poweramps/powerAmpParts.h"

// Metal: drive in the power tubes as well.
using namespace stage;
// clang-format off

namespace {

std::wstring softClassText(float value) { return value < 0.5f ? L"Topology: Class A" : L"Topology: Class AB"; }

PowerSettings metal(std::span<const float> v) {
    return {.topology = v[0] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[2]), .point = v[5],
            .lowDb = 9.0f * turned(v[9]), .highDb = 6.0f * turned(v[10]),
            .inDb = loud(v[4], 18, -9), .driver = anyDriver(v[1])};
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
