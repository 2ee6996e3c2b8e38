/*
 * Runs two gain knobs beside each other into a triode, followed by either a second triode or a
 * pair of diodes. crunch() sets the levels of the triodes, diodeDrive() that of the diodes, and
 * the Diodes switch decides which of them clips the signal last. Tone controls for depth and mids
 * follow once the signal is back at its normal rate.
 */
#include "dsp/envelopes/KnobTaper.h"
#include "effects/builder/preamps/preampParts.h"

// Crunch: two gain knobs side by side, and diodes in place of the second tube.
using namespace stage;
// clang-format off

namespace {

// Places of rows in kCrunchControls. The spare row 9 and the two diode controls lie between Drive
// and Bias, hence the jump to 12.
enum { Tube1 = 5, Tube2, Tubes, Drive, Bias = 12 };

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
    const TubeCount& count = kTubeCounts[tubeCountAt(v[Tubes])];
    // The triode rows start at 0.5, which is no code; triodeAt() turns it into 500, finds that out
    // of range and gives the first triode.
    return driven(v[Tube1], v[Tube2], count, driveDb(v[Drive]), v[Bias]);
}
// A taper gain of 0 gives -15 dB and a gain of 1 gives -9, so the knob moves the diodes by 6 dB in
// all.
float diodeDrive(float knob) { return dbToGain(6.0f * KnobTaper::gainAt(0, knob) - 15.0f); }

// Must follow the range of the filter in the chain, 50 to 200 Hz: a value of 0.5 shows 125 Hz.
std::wstring highPassText(float value) { return formatWide(L"%1.2fHz", 150.0f * value + 50.0f); }
constexpr text::TwoTexts kHighPass = {L"High Pass On", L"High Pass Off"}, kSpare = {L" On", L" Off"},
    kDiode = {L"Diode On", L"Diode Off"}, kDepth = {L"Depth On", L"Depth Off"}, kScoop = {L"Mid Scoop On", L"Mid Scoop Off"};

constexpr ParamRow kCrunchControls[] = {
    stageSwitch("High Pass", 0.5f, text::either<kHighPass>),
    stageKnob("High Pass Freq", 0.5f, highPassText),
    spareRow(0.5f, text::either<kSpare>),
    stageKnob("Bright Gain", 0.5f, text::fromOne),
    stageKnob("Dark Gain", 0.5f, text::fromOne),
    triodeRow("Tube 1", 0.5f), triodeRow("Tube 2", 0.5f),
    stageKnob("Tubes", 0.5f, tubeCountText),
    stageCentred("Drive"),
    spareRow(0.5f),
    stageSwitch("Diodes", 0.5f, text::either<kDiode>),
    stageKnob("Diode Drive", 0.5f),
    stageCentred("Bias"),
    stageSwitch("Depth On", 0.5f, text::either<kDepth>), bandRow("Depth"),
    stageSwitch("Scoop On", 0.5f, text::either<kScoop>), bandRow("Scoop"),
};
// What keepDry() holds has already passed the high pass and the low shelf. The second triode and
// the diodes test the same switch in opposite senses, so exactly one of them runs. Depth and Scoop
// use notZero instead, so even a switch value of 0.3 turns them on.
constexpr Stage kCrunch[] = {
    highPass(range("High Pass Freq", 50, 200), 1).when("High Pass"),
    lowShelf(-7.5, 150, 4),
    keepDry(),
    knob("Dark Gain", &kFirstKnob),
    knobBeside("Bright Gain", &kSecondKnob),
    gain(0.5),
    dcBlock(30),
    up(), antiAlias(),
    tube(firstTriode<crunch>),
    dcBlock(30),
    tube(secondTriode<crunch>).unless("Diodes", fromHalf),
    diodes(map("Diode Drive", diodeDrive), 1, &kDiodes).when("Diodes", fromHalf),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Depth", -15, 15), 150, 4).when("Depth On", notZero),
    peak(range("Scoop", -15, 15), 700, 1).when("Scoop On", notZero),
};

}  // namespace

// Takes kNearTriodes, so a tube value between two codes counts as a code: 0.0024 is accepted, and
// triodeAt() rounds it to triode 2.
constexpr BuilderDesign olvexPreampCrunch = {kCrunchControls, kCrunch, kNearTriodes};
