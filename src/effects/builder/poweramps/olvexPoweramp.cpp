#include "effects/builder/poweramps/powerAmpParts.h"

// The one that can be anything.
using namespace stage;
// clang-format off

namespace {

enum { Topology, DriverTube = 3, PowerTube, Drive, DriverGain, PowerGain, Bias = 10, Resonate = 12, Resonance = 14 };

int generalTopology(float value) {
    return value < 0.3 ? SingleEnded : value < 0.5f ? SplitLoad : value <= 0.7f ? PushPull : SolidState;
}
std::wstring generalTopologyText(float value) { return kTopologies[generalTopology(value)].name; }
constexpr auto kDriverCodes = makeCodes<3>();
constexpr bool isDriverCode(float value) { return std::ranges::find(kDriverCodes, value) != kDriverCodes.end(); }
constexpr bool isLateTaper(float value) { return value >= 0.6; }

PowerSettings general(std::span<const float> v) {
    const bool pushes = v[Resonate] > 0.5f;
    return {.topology = generalTopology(v[Topology]), .tube = powerChoiceAt(v[PowerTube]), .point = v[Bias],
            .lowDb = (pushes ? 9.0f : 6.0f) * turned(v[Resonance]), .highDb = (pushes ? 6.0f : 2.0f) * turned(v[Resonance]),
            .inDb = loud(v[Drive], 18, -9) + loud(v[PowerGain], 12, -6),
            .driver = isDriverCode(v[DriverTube]) ? powerChoiceAt(v[DriverTube]) : 0, .driverDb = loud(v[DriverGain], 12, -6)};
}

constexpr ParamRow kGeneralControls[] = {
    stageKnob("Topology", 0.5f, generalTopologyText),
    stageSwitch("Master Taper", 0.5f), stageKnob("Master", 0.5f),
    stageList("Driver Tube", 0.5f, powerTubeText, kDriverCodes), powerTubeRow("Power Tube"),
    stageCentred("Drive"),
    stageCentred("Driver Gain", text::decibels<-6, 6>), stageCentred("Power Gain", text::decibels<-6, 6>),
    spareRow(0.5f), spareRow(0.5f),
    stageCentred("Bias"),
    presenceRow(text::eitherOrNumber<kModern>),
    resonateRow("Resonate"),
    stageKnob("Gain", 0.5f), stageKnob("Resonance", 0.5f),
};
constexpr Stage kGeneral[] = {
    dcBlock(20), taper(pick("Master Taper", isLateTaper, 3, 6), "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<general>), kPresenceCut.when("Presence", belowHalf), row(kSpeaker<general>),
};
constexpr std::array<CodedList, 2> kGeneralTubes = {{{"Power Tube", isPowerCode}, {"Driver Tube", isDriverCode}}};

}  // namespace

constexpr BuilderDesign olvexPoweramp = {kGeneralControls, kGeneral, kGeneralTubes};
