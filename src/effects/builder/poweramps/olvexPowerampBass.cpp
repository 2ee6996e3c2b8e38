#include "effects/builder/poweramps/powerAmpParts.h"

// Bass, with a contour of the middle.
using namespace stage;
// clang-format off

namespace {

enum { Topology, PowerTube, Master, Level, ContourPush, Contour, Bias, Presence, Gain, Resonate, Resonance };

constexpr GainKnobTable kBassKnob = {{
    {0.270256341f, 0.270256341f, 0.270256341f, 100, 3020},
    {0.20796825f,  0.291968256f, 0.291968256f, 100, 3000},
    {0.21145016f,  0.337450057f, 0.337450057f, 260, 3000},
    {0.209999785f, 0.261630803f, 0.681630373f, 110,  860},
    {0.204470903f, 0.792470276f, 0.9604702f,   440, 2840},
}};
int bassTopology(float value) { return std::clamp(toInt(1000.0 * value + 0.5), 0, 3); }
std::wstring bassTopologyText(float value) { return kTopologies[bassTopology(value)].name; }
constexpr auto kTopologyCodes = makeCodes<4>();
constexpr text::TwoTexts kContour = {L"Contour: Push", L"Contour: Normal"};

PowerSettings bass(std::span<const float> v) {
    const bool pushes = v[Resonate] > 0.5f;
    return {.topology = bassTopology(v[Topology]), .tube = powerChoiceAt(v[PowerTube]), .point = v[Bias],
            .lowDb = (pushes ? 9.0f : 6.0f) * turned(v[Resonance]), .highDb = (pushes ? 6.0f : 2.0f) * turned(v[Resonance]),
            .inDb = 6.0f + held(v[Level]), .outDb = loud(v[Level], 12, -3.5f)};
}
bool contour(std::span<const float> v, StageNumbers& numbers) {
    numbers = {(v[ContourPush] > 0.5f ? 2.0f : 1.0f) * (3.0f - 10.0f * turned(v[Contour])), 1200.0f, 0.7f};
    return true;
}

constexpr ParamRow kBassControls[] = {
    stageList("Topology", 0.5f, bassTopologyText, kTopologyCodes),
    powerTubeRow("Power Tube"),
    stageKnob("Master", 0.5f), stageKnob("Level", 0.5f),
    stageSwitch("Contour Push", 0.5f, text::eitherOrNumber<kContour>).shownAs(text::either<kContour>), stageKnob("Contour", 0.5f),
    stageCentred("Bias"),
    presenceRow(text::eitherOrNumber<kModern>),
    stageKnob("Gain", 0.5f),
    resonateRow("Resonate"), stageKnob("Resonance", 0.5f),
};
constexpr Stage kBass[] = {
    dcBlock(20), taper(3, "Master"), knob("Gain", &kBassKnob),
    peak(0, 0, 1).by(contour),
    row(kTubes<bass>), kPresenceCut.when("Presence", belowHalf), row(kSpeaker<bass>),
};

}  // namespace

constexpr BuilderDesign olvexPowerampBass = {kBassControls, kBass, kPowerTube};
