#include "dsp/KnobTaper.h"
#include "effects/builder/preampParts.h"

// Two preamps that never play clean.
using namespace stage;
// clang-format off

namespace {

constexpr bool notZero(float value) { return value != 0.0f; }
constexpr bool isNearTriode(float value) { return value < 0.0045; }
constexpr std::array<CodedList, 2> kTriodes = {{{"Tube 1", isNearTriode}, {"Tube 2", isNearTriode}}};
constexpr float drive(float knob) { return 12.0f * turned(knob) - 6.0f; }
constexpr ParamRow bandRow(const char* label) { return centredRow(label, text::fineDecibels<-15, 15>); }

// Crunch: two gain knobs side by side, and diodes in place of the second tube

constexpr GainKnobTable kFirstKnob = {{
    {0.004f,     0.00533409f, 0.004f, 1620, 3960},
    {0.1014574f, 0.05878473f, 0.004f,  220, 1290},
    {0.2605543f, 0.1538726f,  0.004f,  190, 1080},
    {0.5483607f, 0.3509995f,  0.004f,  160,  970},
    {0.9502491f, 0.7102152f,  0.004f,  160, 1150},
}};
constexpr GainKnobTable kSecondKnob = {{
    {0.004f,      0.004f,     0.01383974f, 510, 3690},
    {0.02551153f, 0.10855f,   0.9885531f,  130, 3510},
    {0.0533279f,  0.2886035f, 0.9885531f,  120, 1790},
    {0.1820021f,  0.4864765f, 0.9885531f,  100, 1180},
    {0.2128141f,  0.6418462f, 0.9885531f,   60, 1030},
}};
constexpr DiodeShape kDiodes = {0, 0.25f, -0.070738554f, 0.0011872788f, 0.26020661f, -0.0825595f};

PreampSettings crunch(std::span<const float> v) {
    const TubeCount& count = kTubeCounts[tubeCountAt(v[7])];
    const float driveDb = drive(v[8]);
    return {triodeAt(v[5]), triodeAt(v[6]), count.firstInDb + driveDb, count.secondInDb + driveDb, count.secondOutDb, v[12]};
}
float diodeDrive(float knob) { return dbToGain(6.0f * KnobTaper::gainAt(0, knob) - 15.0f); }

std::wstring highPassText(float value) { return formatWide(L"%1.2fHz", 150.0f * value + 50.0f); }
constexpr text::TwoTexts kHighPass = {L"High Pass On", L"High Pass Off"}, kSpare = {L" On", L" Off"},
    kDiode = {L"Diode On", L"Diode Off"}, kDepth = {L"Depth On", L"Depth Off"}, kScoop = {L"Mid Scoop On", L"Mid Scoop Off"};

constexpr ParamRow kCrunchControls[] = {
    switchRow("High Pass", 0.5f, text::either<kHighPass>),
    knobRow("High Pass Freq", 0.5f, highPassText),
    spareRow(0.5f, text::either<kSpare>),
    knobRow("Bright Gain", 0.5f, text::fromOne),
    knobRow("Dark Gain", 0.5f, text::fromOne),
    triodeRow("Tube 1", 0.5f), triodeRow("Tube 2", 0.5f),
    knobRow("Tubes", 0.5f, tubeCountText),
    centredRow("Drive"),
    spareRow(0.5f),
    switchRow("Diodes", 0.5f, text::either<kDiode>),
    knobRow("Diode Drive", 0.5f),
    centredRow("Bias"),
    switchRow("Depth On", 0.5f, text::either<kDepth>), bandRow("Depth"),
    switchRow("Scoop On", 0.5f, text::either<kScoop>), bandRow("Scoop"),
};
constexpr Stage kCrunch[] = {
    highPass(range("High Pass Freq", 50, 200), 1).when("High Pass"),
    lowShelf(-7.5, 150, 4),
    keepDry(),
    knob("Dark Gain", &kFirstKnob),
    knobBeside("Bright Gain", &kSecondKnob),
    gain(0.5),
    dcBlock(30),
    up(), antiAlias(),
    tube().by(firstTriode<crunch>),
    dcBlock(30 / kOver),
    tube().by(secondTriode<crunch>).unless("Diodes", fromHalf),
    diodes(map("Diode Drive", diodeDrive), 1, &kDiodes).when("Diodes", fromHalf),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Depth", -15, 15), 150, 4).when("Depth On", notZero),
    peak(range("Scoop", -15, 15), 700, 1).when("Scoop On", notZero),
};

// Metal: the lows leave before the tubes and come back behind them

constexpr TubeCount kMetalCounts[] = {{16, 16, 1}, {24, 24, -2}, {30, 30, -5}};
int metalCountAt(float value) { return value < 0.4 ? 0 : value < 0.6 ? 1 : 2; }
std::wstring metalCountText(float value) { return formatWide(L"Tube Stage: %d", metalCountAt(value) + 4); }
PreampSettings metal(std::span<const float> v) {
    const TubeCount& count = kMetalCounts[metalCountAt(v[5])];
    const float driveDb = drive(v[6]);
    return {triodeAt(v[0]), triodeAt(v[1]), count.firstInDb + driveDb, count.secondInDb + driveDb, count.secondOutDb, v[7]};
}
std::wstring midFreqText(float value) { return formatWide(L"%1.2fHz", 500.0f * value + 500.0f); }

constexpr ParamRow kMetalControls[] = {
    triodeRow("Tube 1", 0.5f), triodeRow("Tube 2", 0.5f),
    knobRow("Gain", 0.5f, text::fromOne),
    centredRow("Bite", text::fromOne), centredRow("Presence", text::fromOne),
    knobRow("Tubes", 0.5f, metalCountText),
    centredRow("Drive", text::fromOne),
    centredRow("Bias"),
    bandRow("Low"), bandRow("Mid"), knobRow("Mid Freq", 0.5f, midFreqText), bandRow("High"),
};
constexpr Stage kMetal[] = {
    lowShelf(-12, 150, 4),
    peak(-6.5, 350, 1),
    highShelf(-8.5, 3500, 2),
    knob("Gain", &kPreampKnob),
    peak(range("Bite", -15, 15), 450, 1.6),
    highShelf(range("Presence", -15, 15), 2500, 1.75),
    highShelf(-3.5, 3184, 2),
    dcBlock(30),
    up(), antiAlias(),
    tube().by(firstTriode<metal>),
    dcBlock(30 / kOver),
    lowPass(2308 / kOver, 0.7),
    lowPass(2550 / kOver, 0.7),
    tube().by(secondTriode<metal>),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Low", -15, 15), 150, 4),
    peak(range("Mid", -15, 15), range("Mid Freq", 500, 1000), 1),
    highShelf(range("High", -15, 15), 3500, 4),
};

}  // namespace

constexpr BuilderDesign olvexPreampCrunch = {kCrunchControls, kCrunch, kTriodes};
constexpr BuilderDesign olvexPreampMetal =  {kMetalControls,  kMetal,  kTriodes};
