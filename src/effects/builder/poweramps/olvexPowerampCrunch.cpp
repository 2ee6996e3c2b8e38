#include "effects/builder/poweramps/powerAmpParts.h"

// Crunch: its speaker pushes back hard.
using namespace stage;
// clang-format off

namespace {

enum { PowerTube, Topology, Master, Level, Bias, LowResonate, LowResonance, HighResonate, HighResonance };

constexpr bool isNearPower(float value) { return value < 0.0055; }
std::wstring nearPowerText(float value) {
    return isNearPower(value) ? kPowerChoices[powerChoiceAt(value)].name : text::tenths(value);
}
std::wstring classText(float value) { return value < 0.5f ? L"Topology: CLASS A" : L"Topology: CLASS AB"; }

PowerSettings crunch(std::span<const float> v) {
    return {.topology = v[Topology] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[PowerTube]), .point = v[Bias],
            .lowDb = (v[LowResonate] > 0.5f ? 12.0f : 4.5f) * turned(v[LowResonance]), .highDb = (v[HighResonate] > 0.5f ? 12.0f : 3.0f) * turned(v[HighResonance]),
            .inDb = held(v[Level]), .outDb = loud(v[Level], 15, -3.5f)};
}

constexpr ParamRow kCrunchControls[] = {
    stageList("Power Tube", 0.5f, nearPowerText, kPowerCodes),
    stageSwitch("Topology", 0.5f, classText).withNames(),
    stageKnob("Master", 0.5f, text::fromOne), stageKnob("Level", 0.5f, text::fromOne),
    stageCentred("Bias"),
    resonateRow("Low Resonate"), stageKnob("Low Resonance", 0.5f),
    resonateRow("High Resonate"), stageKnob("High Resonance", 0.5f),
    presenceRow(modernBelow),
    stageKnob("Gain", 0.5f),
    spareRow(0.5f), spareRow(0.5f),
};
constexpr Stage kCrunch[] = {
    dcBlock(20), taper(0, "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<crunch>), kPresenceCut.when("Presence"), row(kSpeaker<crunch>),
};

constexpr std::array<CodedList, 2> kNearPowerTube = {{{"Power Tube", isNearPower}}};

}  // namespace

constexpr BuilderDesign olvexPowerampCrunch = {kCrunchControls, kCrunch, kNearPowerTube};
