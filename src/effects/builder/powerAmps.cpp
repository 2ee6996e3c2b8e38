#include "effects/builder/powerAmpParts.h"

using namespace stage;

std::wstring powerTubeText(float value) {
    return isPowerCode(value) ? kPowerChoices[powerChoiceAt(value)].name : text::tenths(value);
}

// clang-format off

namespace {

constexpr bool belowHalf(float value) { return value < 0.5f; }
constexpr float loud(float knob, float range, float least) { return range * turned(knob) + least; }
constexpr float held(float knob) { return 9.0f * (1.0f - turned(knob)) - 6.0f; }  // louder behind, softer before
constexpr std::array<CodedList, 2> kPowerTube = {{{"Power Tube", isPowerCode}}};

template <int kind>
std::wstring topologyName() { return kTopologies[kind].name; }
constexpr text::TwoTexts
    kModern = {L"Presence: Modern", L"Presence: Vintage"},
    kResonate = {L"Resonate: Push", L"Resonate: Normal"};
std::wstring modernBelow(float value) { return value < 0.5f ? L"Presence: Modern" : L"Presence: Vintage"; }

constexpr ParamRow presenceRow(ParamText text) { return switchRow("Presence", 0, text); }
constexpr ParamRow resonateRow(const char* label) { return switchRow(label, 0.5f, text::eitherOrNumber<kResonate>); }

// The one that can be anything

int generalTopology(float value) {
    return value < 0.3 ? SingleEnded : value < 0.5f ? SplitLoad : value <= 0.7f ? PushPull : SolidState;
}
std::wstring generalTopologyText(float value) { return kTopologies[generalTopology(value)].name; }
constexpr bool isDriverCode(float value) { return value == 0.0f || value == 0.001f || value == 0.002f; }
constexpr bool isLateTaper(float value) { return value >= 0.6; }
constexpr Amount masterTaper() {
    Amount type = pick("Master Taper", isLateTaper, 3, 6);
    type.rests = true;
    return type;
}

PowerSettings general(std::span<const float> v) {
    const bool pushes = v[12] > 0.5f;
    return {.topology = generalTopology(v[0]), .tube = powerChoiceAt(v[4]), .point = v[10],
            .lowDb = (pushes ? 9.0f : 6.0f) * turned(v[14]), .highDb = (pushes ? 6.0f : 2.0f) * turned(v[14]),
            .inDb = loud(v[5], 18, -9) + loud(v[7], 12, -6),
            .driver = isDriverCode(v[3]) ? powerChoiceAt(v[3]) : 0, .driverDb = loud(v[6], 12, -6)};
}

constexpr ParamRow kGeneralControls[] = {
    knobRow("Topology", 0.5f, generalTopologyText),
    switchRow("Master Taper", 0.5f), knobRow("Master", 0.5f),
    powerTubeRow("Driver Tube"), powerTubeRow("Power Tube"),
    centredRow("Drive"),
    centredRow("Driver Gain", text::decibels<-6, 6>), centredRow("Power Gain", text::decibels<-6, 6>),
    spareRow(0.5f), spareRow(0.5f),
    centredRow("Bias"),
    presenceRow(text::eitherOrNumber<kModern>),
    resonateRow("Resonate"),
    knobRow("Gain", 0.5f), knobRow("Resonance", 0.5f),
};
constexpr Stage kGeneral[] = {
    dcBlock(20), taper(masterTaper(), "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<general>), kPresence.when("Presence", belowHalf), row(kSpeaker<general>),
};
constexpr std::array<CodedList, 2> kGeneralTubes = {{{"Power Tube", isPowerCode}, {"Driver Tube", isDriverCode}}};

// Crunch

constexpr bool isNearPower(float value) { return value < 0.0055; }
std::wstring nearPowerText(float value) {
    return isNearPower(value) ? kPowerChoices[powerChoiceAt(value)].name : text::tenths(value);
}
std::wstring classText(float value) { return value < 0.5f ? L"Topology: CLASS A" : L"Topology: CLASS AB"; }

PowerSettings crunch(std::span<const float> v) {
    return {.topology = v[1] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[0]), .point = v[4],
            .lowDb = (v[5] > 0.5f ? 12.0f : 4.5f) * turned(v[6]), .highDb = (v[7] > 0.5f ? 12.0f : 3.0f) * turned(v[8]),
            .inDb = held(v[3]), .outDb = loud(v[3], 15, -3.5f)};
}

constexpr ParamRow kCrunchControls[] = {
    listRow("Power Tube", 0.5f, nearPowerText, kPowerCodes),
    switchRow("Topology", 0.5f, classText),
    knobRow("Master", 0.5f, text::fromOne), knobRow("Level", 0.5f, text::fromOne),
    centredRow("Bias"),
    resonateRow("Low Resonate"), knobRow("Low Resonance", 0.5f),
    resonateRow("High Resonate"), knobRow("High Resonance", 0.5f),
    presenceRow(modernBelow),
    knobRow("Gain", 0.5f),
    spareRow(0.5f), spareRow(0.5f),
};
constexpr Stage kCrunch[] = {
    dcBlock(20), taper(0, "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<crunch>), kPresence.when("Presence"), row(kSpeaker<crunch>),
};

// Glassy: the driver stays clean

int glassyTopology(float value) { return value < 0.3 ? SingleEnded : value < 0.7 ? SplitLoad : PushPull; }
std::wstring glassyTopologyText(float value) { return kTopologies[glassyTopology(value)].name; }

PowerSettings glassy(std::span<const float> v) {
    const int topology = glassyTopology(v[1]);
    return {.topology = topology, .tube = powerChoiceAt(v[0]), .point = v[5],
            .lowDb = 9.0f * turned(v[8]), .highDb = 3.0f * turned(v[8]),
            .inDb = held(v[3]), .outDb = loud(v[3], 12, -3.5f), .driverDb = -kTopologies[topology].driverDb};
}

constexpr ParamRow kGlassyControls[] = {
    powerTubeRow("Power Tube"),
    knobRow("Topology", 0.5f, glassyTopologyText),
    knobRow("Master", 0.5f), knobRow("Level", 0.5f),
    spareRow(0.5f),
    centredRow("Bias"), knobRow("Gain", 0.5f),
    presenceRow(modernBelow),
    knobRow("Resonance", 0.5f),
    spareRow(0.5f),
};
constexpr Stage kGlassy[] = {
    dcBlock(20), taper(0, "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<glassy>), kPresence.when("Presence"), row(kSpeaker<glassy>),
};

// Blues: tone controls around the power tubes

int anyDriver(float value) {
    int tube = 0;
    while (tube < 4 && !isCode(value, tube)) ++tube;
    return tube;
}
std::wstring splitOrPair(float value) { return kTopologies[value < 0.5f ? SplitLoad : PushPull].name; }

PowerSettings blues(std::span<const float> v) {
    return {.topology = v[0] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[1]), .point = v[3],
            .lowDb = 6.0f * turned(v[10]), .highDb = 6.0f * turned(v[10]),
            .inDb = loud(v[5], 18, -9) + held(v[12]), .outDb = loud(v[12], 9, -6), .driver = anyDriver(v[2])};
}
bool bluesTone(std::span<const float> v, StageNumbers& numbers) {
    numbers = {6.0f * turned(v[9]), 3000.0f - 2500.0f * turned(v[9]) + (v[8] >= 0.5f ? 600.0f : 0.0f), 0.7f};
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
    switchRow("Topology", 0.5f, splitOrPair),
    powerTubeRow("Power Tube"), powerTubeRow("Driver Tube"),
    centredRow("Bias"), knobRow("Master", 0.5f, text::fromOne), centredRow("Drive"),
    presenceRow(openText), switchRow("Tweed", 0.5f, tweedText), switchRow("Shift", 0.5f, shiftText),
    knobRow("Tone", 0.5f), knobRow("Resonance", 0.5f), knobRow("Cut", 0.5f), knobRow("Level", 0.5f),
    listRow("Sag", 0.5f, sagText, kSagCodes),
};
constexpr Stage kBlues[] = {
    dcBlock(20), taper(6, "Master"),
    highShelf(0, 0, 0).by(bluesTone),
    peak(6, 400, 0.7).when("Tweed", fromHalf),
    row(kTubes<blues>), kPresence.when("Presence", belowHalf), row(kSpeaker<blues>),
    lowShelf(map("Sag", sagLowDb), map("Sag", sagLowHz), 0.7),
    highShelf(map("Sag", sagHighDb), 1200, 0.7),
    highShelf(range("Cut", 0, -12), 1000, 1),
};

// Metal

std::wstring softClassText(float value) { return value < 0.5f ? L"Topology: Class A" : L"Topology: Class AB"; }

PowerSettings metal(std::span<const float> v) {
    return {.topology = v[0] < 0.5f ? SplitLoad : PushPull, .tube = powerChoiceAt(v[2]), .point = v[5],
            .lowDb = 9.0f * turned(v[9]), .highDb = 6.0f * turned(v[10]),
            .inDb = loud(v[4], 18, -9), .driver = anyDriver(v[1])};
}

constexpr ParamRow kMetalControls[] = {
    switchRow("Topology", 0.5f, softClassText),
    powerTubeRow("Driver Tube"), powerTubeRow("Power Tube"),
    knobRow("Master", 0.5f), centredRow("Drive"), centredRow("Bias"),
    presenceRow(text::eitherOrNumber<kResonate>),
    knobRow("Gain", 0.5f),
    spareRow(0.5f),
    knobRow("Low Resonance", 0.5f), knobRow("High Resonance", 0.5f),
};
constexpr Stage kMetal[] = {
    dcBlock(20), taper(0, "Master"), knob("Gain", &kPowerKnob),
    row(kTubes<metal>), kPresence.when("Presence", belowHalf), row(kSpeaker<metal>),
};

// Bass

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
    listRow("Topology", 0.5f, bassTopologyText, kTopologyCodes),
    powerTubeRow("Power Tube"),
    knobRow("Master", 0.5f), knobRow("Level", 0.5f),
    switchRow("Contour Push", 0.5f, text::eitherOrNumber<kContour>), knobRow("Contour", 0.5f),
    centredRow("Bias"),
    presenceRow(text::eitherOrNumber<kModern>),
    knobRow("Gain", 0.5f),
    resonateRow("Resonate"), knobRow("Resonance", 0.5f),
};
constexpr Stage kBass[] = {
    dcBlock(20), taper(3, "Master"), knob("Gain", &kBassKnob),
    peak(0, 0, 1).by(contour),
    row(kTubes<bass>), kPresence.when("Presence", belowHalf), row(kSpeaker<bass>),
};

constexpr std::array<CodedList, 2> kNearPowerTube = {{{"Power Tube", isNearPower}}};

}  // namespace

constexpr BuilderDesign olvexPoweramp =       {kGeneralControls, kGeneral, kGeneralTubes};
constexpr BuilderDesign olvexPowerampCrunch = {kCrunchControls,  kCrunch,  kNearPowerTube};
constexpr BuilderDesign olvexPowerampGlassy = {kGlassyControls,  kGlassy,  kPowerTube};
constexpr BuilderDesign olvexPowerampBlues =  {kBluesControls,   kBlues,   kPowerTube};
constexpr BuilderDesign olvexPowerampMetal =  {kMetalControls,   kMetal,   kPowerTube};
constexpr BuilderDesign olvexPowerampBass =   {kBassControls,    kBass,    kPowerTube};
