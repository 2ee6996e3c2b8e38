#include "effects/builder/poweramps/powerAmpParts.h"

// Blues: tone controls around the power tubes.
using namespace stage;
// clang-format off

namespace {

enum { Topology, PowerTube, DriverTube, Bias, Master, Drive, Shift = 8, Tone, Resonance, Level = 12 };

std::wstring splitOrPair(float value) { return kTopologies[value < 0.5f ? SplitLoad : PushPull].name; }

PowerSettings blues(std::span<const float> v) {
    return {.topology = v[Topology] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[PowerTube]), .point = v[Bias],
            .lowDb = 6.0f * turned(v[Resonance]), .highDb = 6.0f * turned(v[Resonance]),
            .inDb = loud(v[Drive], 18, -9) + held(v[Level]), .outDb = loud(v[Level], 9, -6), .driver = anyDriver(v[DriverTube])};
}
bool bluesTone(std::span<const float> v, StageNumbers& numbers) {
    numbers = {6.0f * turned(v[Tone]), 3000.0f - 2500.0f * turned(v[Tone]) + (v[Shift] >= 0.5f ? 600.0f : 0.0f), 0.7f};
    return true;
}
struct Sag { const wchar_t* name; float lowDb, lowHz, highDb; };
constexpr Sag kSags[] = {{L"FAST", 0, 300, 3}, {L"NORMAL", 0, 100, 0}, {L"SAG", 3, 300, -3}};
const Sag& sagAt(float value) { return kSags[isCode(value, 0) ? 0 : isCode(value, 1) ? 1 : 2]; }
float sagLowDb(float value) { return sagAt(value).lowDb; }
float sagLowHz(float value) { return sagAt(value).lowHz; }
float sagHighDb(float value) { return sagAt(value).highDb; }
std::wstring sagText(float value) {
    return &sagAt(value) != &kSags[2] || isCode(value, 2) ? sagAt(value).name : text::tenths(value);
}
constexpr auto kSagCodes = makeCodes<3>();
std::wstring openText(float value) { return value >= 0.5f ? L"Presence: Open" : L"Presence: Focus"; }
std::wstring tweedText(float value) { return value >= 0.5f ? L"Tweed" : L"Normal"; }
std::wstring shiftText(float value) { return value >= 0.5f ? L"Shift" : L"Normal"; }

constexpr ParamRow kBluesControls[] = {
    stageSwitch("Topology", 0.5f, splitOrPair).withNames(),
    powerTubeRow("Power Tube"), powerTubeRow("Driver Tube"),
    stageCentred("Bias"), stageKnob("Master", 0.5f, text::fromOne), stageCentred("Drive"),
    presenceRow(openText), stageSwitch("Tweed", 0.5f, tweedText), stageSwitch("Shift", 0.5f, shiftText),
    stageKnob("Tone", 0.5f), stageKnob("Resonance", 0.5f), stageKnob("Cut", 0.5f), stageKnob("Level", 0.5f),
    stageList("Sag", 0.5f, sagText, kSagCodes),
};
constexpr Stage kBlues[] = {
    dcBlock(20), taper(6, "Master"),
    highShelf(0, 0, 0).by(bluesTone),
    peak(6, 400, 0.7).when("Tweed", fromHalf),
    row(kTubes<blues>), kPresenceCut.when("Presence", belowHalf), row(kSpeaker<blues>),
    lowShelf(map("Sag", sagLowDb), map("Sag", sagLowHz), 0.7),
    highShelf(map("Sag", sagHighDb), 1200, 0.7),
    highShelf(range("Cut", 0, -12), 1000, 1),
};

}  // namespace

constexpr BuilderDesign olvexPowerampBlues = {kBluesControls, kBlues, kPowerTube};
