#include "effects/builder/pedals/pedalStages.h"

#include "dsp/math/toInt.h"
#include "effects/builder/rows.h"
#include "effects/builder/texts.h"
#include "effects/circuit/PedalClipper.h"
#include "effects/drive/driveParts.h"

using namespace stage;
// clang-format off

namespace {

// The cuts

float lowCutHz(float knob) { return knob < 1.0f ? 20.0f + 1230.0f * tapered(knob) : 1250.0f; }
float highCutHz(float knob) {
    if (knob < 0.5f) return 500.0f + 750.0f * tapered(2.0f * knob);
    return knob < 1.0f ? 1250.0f + 6750.0f * tapered(2.0f * knob - 1.0f) : 8000.0f;
}
template <float (*hertz)(float knob)>
std::wstring cutText(float value) { return formatWide(L"%1.0fHz", hertz(turned(value))); }

constexpr ParamRow onOffRow(const char* label, float initial) { return stageSwitch(label, initial, text::onOff); }
constexpr ParamRow lowCutRow(const char* label) { return stageKnob(label, 0, cutText<lowCutHz>); }
constexpr ParamRow highCutRow(const char* label) { return stageKnob(label, 1, cutText<highCutHz>); }

constexpr ParamRow kFilterControls[] = {
    onOffRow("Low Cut On", 1),  lowCutRow("Low Cut"),
    onOffRow("High Cut On", 1), highCutRow("High Cut"),
};
constexpr Stage kFilter[] = {
    onePoleHighPass(map("Low Cut", lowCutHz)).when("Low Cut On"),
    onePoleLowPass(map("High Cut", highCutHz)).when("High Cut On"),
};

// The clippers. Their codes run backwards, and what is no code is the last one.

struct Clipper {
    float inDb, outDb;
    float bias, biasRange;  // of the stage with a bias control
    float fixedBias;        // of the other
};
constexpr Clipper kClippers[] = {
    {22,  -6, -0.15f,   0.5f,    0.236f},
    {-4, -23, -0.0029f, 0.003f,  0},
    {0,   15, -0.0029f, 0.003f,  0},
    {-10, -20, -0.0024f, 0.0025f, 0},
    {-5,  10, -0.0052f, 0.0053f, 0},
};
constexpr float kTriodeInDb = 14;  // in the stage without a bias control

constexpr int clipperAt(float value) {
    int type = 0;
    while (type < PedalClipper::Choking && !isCode(value, 4 - type)) ++type;
    return type;
}
template <int type>
constexpr bool isClipper(float value) { return clipperAt(value) == type; }

constexpr auto kClipperCodes = makeCodes<5>();
std::wstring clipperText(float value) {
    constexpr const wchar_t* kNames[] = {L"Tube", L"Soft Diodes", L"Germanium", L"Hard Diodes", L"Choking"};
    return kNames[clipperAt(value)];
}
constexpr ParamRow clipperRow(float initial) {
    return stageList("Clipper", initial, text::tenths, kClipperCodes).shownAs(clipperText);
}

/// What each clipper leaves to be put right.
constexpr Stage kVoicing[] = {
    peak(-3, 300, 1).when("Clipper", isClipper<PedalClipper::Triode>),
    lowShelf(3, 150, 4).when("Clipper", isClipper<PedalClipper::Diodes>),
    lowPass(2500, 1).when("Clipper", isClipper<PedalClipper::Choking>),
};

// In front: gain in two voices, and a bias

enum Pre { PreTrim = 6, PreBias, PreClipper };
bool preClipper(std::span<const float> v, StageNumbers& numbers) {
    const int type = clipperAt(v[PreClipper]);
    const Clipper& clipper = kClippers[type];
    numbers = {dbToGain(24.0f * turned(v[PreTrim]) - 12.0f + clipper.inDb), clipper.bias + clipper.biasRange * turned(v[PreBias]),
               dbToGain(clipper.outDb), static_cast<float>(type)};
    return true;
}

constexpr GainKnobTable kVintageGain = {{
    {0.01f,     0.01f,     0.114f,  550, 4200},
    {0.012f,    0.016f,    0.289f, 2220, 5980},
    {0.068803f, 0.096803f, 1,       360, 4130},
    {0.31893f,  0.32293f,  1,        80, 1390},
    {0.667965f, 0.647965f, 1,       660, 1010},
}};
constexpr text::TwoTexts kVoice = {L"Vintage", L"Modern"};

constexpr ParamRow kPreControls[] = {
    onOffRow("Low Cut On", 1),  lowCutRow("Low Cut"),
    onOffRow("High Cut On", 0), highCutRow("High Cut"),
    stageSwitch("Vintage", 1, text::either<kVoice>).withNames(),
    stageKnob("Gain", 0.5f), stageCentred("Trim"), stageCentred("Bias"),
    clipperRow(0.004f),
    onOffRow("Post Low Cut On", 0),  lowCutRow("Post Low Cut"),
    onOffRow("Post High Cut On", 1), highCutRow("Post High Cut"),
};
constexpr Stage kPre[] = {
    onePoleHighPass(map("Low Cut", lowCutHz)).when("Low Cut On"),
    onePoleLowPass(map("High Cut", highCutHz)).when("High Cut On"),
    knob("Gain", &kVintageGain).when("Vintage"),
    taper(3, range("Gain", 0.1, 1)).unless("Vintage"),
    dcBlock(30),
    up(), antiAlias(),
    pedalClipper(preClipper),
    antiAlias(), down(),
    dcBlock(30),
    row(kVoicing),
    onePoleHighPass(map("Post Low Cut", lowCutHz)).when("Post Low Cut On"),
    onePoleLowPass(map("Post High Cut", highCutHz)).when("Post High Cut On"),
};

// Behind: a tone section, an equaliser and the dry sound

enum Post { PostDrive = 4, PostClipper };
bool postClipper(std::span<const float> v, StageNumbers& numbers) {
    const int type = clipperAt(v[PostClipper]);
    const Clipper& clipper = kClippers[type];
    const float inDb = type == PedalClipper::Triode ? kTriodeInDb : clipper.inDb;
    numbers = {dbToGain(48.0f * turned(v[PostDrive]) - 24.0f + inDb), clipper.fixedBias, dbToGain(clipper.outDb), static_cast<float>(type)};
    return true;
}
float postLevel(float knob) { return knob <= 0.25f ? 2.0f * knob : dbToGain(24.0f * knob - 12.0f); }
constexpr text::TwoTexts kTone = {L"Resonate", L"Tilt"};

constexpr ParamRow kPostControls[] = {
    onOffRow("Low Cut On", 1),  lowCutRow("Low Cut"),
    onOffRow("High Cut On", 0), highCutRow("High Cut"),
    stageCentred("Drive"),
    clipperRow(0),
    stageCentred("Bass"), stageCentred("Middle"), stageCentred("Treble"),
    stageSwitch("Resonate", 0, text::either<kTone>).withNames(), stageCentred("Tone"),
    stageCentred("Level"), stageKnob("Mix", 1, text::percent),
};
constexpr Stage kPost[] = {
    keepDry(),
    gain(0.25118864),
    onePoleHighPass(map("Low Cut", lowCutHz)).when("Low Cut On"),
    onePoleLowPass(map("High Cut", highCutHz)).when("High Cut On"),
    dcBlock(30),
    up(), antiAlias(),
    pedalClipper(postClipper),
    antiAlias(), down(),
    dcBlock(30),
    row(kVoicing),
    knob("Tone", &kHumpTone).when("Resonate"),
    lowShelf(range("Tone", 9, -9), 1000, 3).unless("Resonate"),
    highShelf(range("Tone", -9, 9), 1000, 3).unless("Resonate"),
    lowShelf(range("Bass", -15, 15), 100, 0.6),
    peak(range("Middle", -15, 15), 1060, 0.31),
    highShelf(range("Treble", -15, 15), 4000, 1),
    mix(range("Mix", 0, 1), range("Mix", 1, 0)),
    gain(map("Level", postLevel)),
};

}  // namespace

constexpr BuilderDesign fxOlvexDistPreDist =  {kPreControls,    kPre};
constexpr BuilderDesign fxOlvexDistPostDist = {kPostControls,   kPost};
constexpr BuilderDesign fxOlvexDistFilter =   {kFilterControls, kFilter};
