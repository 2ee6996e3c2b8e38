#include "effects/builder/poweramps/powerAmpParts.h"

// Glassy: the driver stays clean.
using namespace stage;
// clang-format off

namespace {

enum { PowerTube, Topology, Master, Level, Bias = 5, Resonance = 8 };

int glassyTopology(float value) { return value < 0.3 ? SingleEnded : value < 0.7 ? SplitLoad : PushPull; }
std::wstring glassyTopologyText(float value) { return kTopologies[glassyTopology(value)].name; }

PowerSettings glassy(std::span<const float> v) {
    const int topology = glassyTopology(v[Topology]);
    return {.topology = topology, .tube = powerChoiceAt(v[PowerTube]), .point = v[Bias],
            .lowDb = 9.0f * turned(v[Resonance]), .highDb = 3.0f * turned(v[Resonance]),
            .inDb = held(v[Level]), .outDb = loud(v[Level], 12, -3.5f), .driverDb = -kTopologies[topology].driverDb};
}

constexpr ParamRow kGlassyControls[] = {
    powerTubeRow("Power Tube"),
    stageKnob("Topology", 0.5f, glassyTopologyText),
    stageKnob("Master", 0.5f), stageKnob("Level", 0.5f),
    spareRow(0.5f),
    stageCentred("Bias"), stageKnob("Gain", 0.5f),
    presenceRow(modernBelow),
    stageKnob("Resonance", 0.5f),
    spareRow(0.5f),
};
constexpr Stage kGlassy[] = {
    dcBlock(20), taper(0, "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<glassy>), kPresenceCut.when("Presence"), row(kSpeaker<glassy>),
};

}  // namespace

constexpr BuilderDesign olvexPowerampGlassy = {kGlassyControls, kGlassy, kPowerTube};
