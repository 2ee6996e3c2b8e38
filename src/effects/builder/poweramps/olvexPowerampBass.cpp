#include "effects/builder/poweramps/powerAmpParts.h"

// Bass, with a contour of the middle.
using namespace stage;
// clang-format off

namespace {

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
    const bool pushes = v[9] > 0.5f;
    return {.topology = bassTopology(v[0]), .tube = powerChoiceAt(v[1]), .point = v[6],
            .lowDb = (pushes ? 9.0f : 6.0f) * turned(v[10]), .highDb = (pushes ? 6.0f : 2.0f) * turned(v[10]),
            .inDb = 6.0f + held(v[3]), .outDb = loud(v[3], 12, -3.5f)};
}
bool contour(std::span<const float> v, StageNumbers& numbers) {
    numbers = {(v[4] > 0.5f ? 2.0f : 1.0f) * (3.0f - 10.0f * turned(v[5])), 1200.0f, 0.7f};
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
