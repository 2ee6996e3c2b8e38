/*
 * Defines ten drive pedals as constant data: rows of controls and a chain of stages, joined in the
 * CircuitDesign values at the end, which driveEffects.cpp turns into table entries. In each chain,
 * filters and gain shape the input, clippers between up() and down() bend it, and tone stages and
 * the level follow. Stages find a control by the name in its row, so a renamed row must be renamed
 * in every chain that reads it. antiAlias() stands before down() because clipping adds harmonics
 * that would fold back as false tones at the lower rate.
 */
#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Harder clippers with more tone behind them.
using namespace stage;
// clang-format off

namespace {

constexpr ParamRow kDistortionOCDControls[] = {
    {"Level",  0.5f},
    {"Tone",   0.6f},
    {"Drive",  0.6f},
    ParamRow{"Filter", 0.0f, Control::Switch, lowHighPass, lowHighPass}.withNames(),
};
// The Filter switch moves two stages together: from half up the low pass sits at 1350 Hz and the
// cut at 825 Hz, below half at 1000 and 525 Hz. The row's default of 0 therefore starts with the
// second numbers.
constexpr Stage kDistortionOCD[] = {
    taper(1, "Drive"),
    onePoleHighPass(750),
    up(), diodes(1, 3), antiAlias(), down(),
    dcBlock(50),
    onePoleLowPass(pick("Filter", fromHalf, 1350, 1000)),
    peak(-10, pick("Filter", fromHalf, 825, 525), 0.65),
    lowShelf(4.5, 125, 3),
    knob("Tone", &kOpenTone),
    taper(0, "Level"),
};

// Two chains read these rows, kFulltoneOCD and kFulltoneOCD2, so a changed name or default reaches
// both pedals.
constexpr ParamRow kFulltoneControls[] = {
    {"Level",  0.6f},
    {"Tone",   0.6f},
    {"Drive",  0.6f},
    switchRow("Filter", 0.0f, lowHighPass).withNames(),
};
// Here the switch works the low shelf too: 6.5 dB from half up, and 0 dB below, where the shelf
// leaves the lows as they are.
constexpr Stage kFulltoneOCD[] = {
    taper(1, "Drive"),
    onePoleHighPass(750),
    up(), antiAlias(), steepClipper(), antiAlias(), down(),
    dcBlock(50),
    onePoleLowPass(pick("Filter", fromHalf, 1350, 1000)),
    peak(-10, pick("Filter", fromHalf, 825, 525), 0.65),
    lowShelf(pick("Filter", fromHalf, 6.5, 0), 125, 3),
    knob("Tone", &kOpenTone),
    gain(1.5),
    taper(0, "Level"),
};

// Less gain, and less cut from the highs: played softly it is nearly clean.
constexpr Stage kFulltoneOCD2[] = {
    onePoleHighPass(190),
    gain(map("Drive", sweep<8, 42>)),
    up(), antiAlias(), roundClipper(0.9, 1.2), antiAlias(), down(),
    dcBlock(30),
    lowShelf(3, 130, 3),
    peak(-3, 500, 0.6),
    peak(pick("Filter", fromHalf, 8, 3.5), 2400, 0.6),
    onePoleLowPass(map("Tone", octaves<1000, 9000>)),
    taper(0, "Level"),
    gain(0.57),
};

// Both the text of Mid Freq and the filter in kMetalZone use this law, so the number shown is the
// one heard. Where tapered() yields 0, 0.5 and 1 it gives 200, 2600 and 5000 Hz.
float metalMiddleHz(float knob) { return 200.0f + 4800.0f * tapered(knob); }
std::wstring metalMiddle(float value) { return formatWide(L"%1.0fHz", metalMiddleHz(value)); }

// The limits of the texts, -15 and 15 dB, must equal those of the ranges in kMetalZone. Nothing
// ties them together, so change both.
constexpr ParamRow kMetalControls[] = {
    ParamRow{"Level", 0.6f}.startingAt(0.46f),
    knobRow("Low", 0.6f, text::decibels<-15, 15>).as(Control::CentredKnob),
    knobRow("Mid", 0.25f, text::decibels<-15, 15>).as(Control::CentredKnob),
    knobRow("Mid Freq", 0.25f, metalMiddle),
    knobRow("High", 0.6f, text::decibels<-15, 15>).as(Control::CentredKnob),
    {"Distortion", 0.6f},
};
constexpr Stage kMetalZone[] = {
    taper(1, "Distortion"),
    onePoleHighPass(720),
    up(), diodes(1), antiAlias(), down(),
    dcPole(0.997),
    onePoleLowPass(723),
    peak(range("Low", -15, 15), 82, 1),
    peak(range("Mid", -15, 15), map("Mid Freq", metalMiddleHz), 1),
    peak(range("High", -15, 15), 4500, 1),
    taper(0, "Level"),
};

constexpr ParamRow kProCoRatControls[] = {
    {"Distortion", 0.6f},
    {"Filter",     0.5f},
    ParamRow{"Volume",     0.5f}.startingAt(0.24f),
};
constexpr Stage kProCoRat[] = {
    taper(1, "Distortion"),
    onePoleHighPass(241),
    up(), diodes(1), antiAlias(), down(),
    dcPole(0.997),
    onePoleLowPass(range("Filter", 500, 5000)),
    taper(0, "Volume"),
};

constexpr ParamRow kTubeDriverControls[] = {
    ParamRow{"Level",  0.6f}.startingAt(0.48f),
    {"Treble", 0.5f, Control::CentredKnob},
    {"Bass",   0.5f, Control::CentredKnob},
    {"Drive",  0.6f},
};
constexpr Stage kTubeDriver[] = {
    taper(1, "Drive"),
    onePoleHighPass(100),
    up(), antiAlias(), diodes(1), antiAlias(), down(),
    dcPole(0.997),
    highShelf(range("Treble", -10, 10), 3500, 4),
    lowShelf(range("Bass", -10, 10), 150, 4),
    peak(-6, 500, 1),
    taper(0, "Level"),
    gain(0.5),
};

// Linear in decibels: 24 dB at 0, 40 dB at 1, and 16 * 0.6 + 24 = 33.6 dB at the row's default.
float tubeDrive(float knob) { return dbToGain(16.0f * knob + 24.0f); }

// Treble and Bass aren't centred knobs as in kTubeDriverControls, for their ranges have no neutral
// middle: Treble adds 0 to 10 dB, Bass 4 to 16 dB.
constexpr ParamRow kTubeDriver2Controls[] = {
    ParamRow{"Level",  0.6f}.startingAt(0.32f),
    {"Treble", 0.5f},
    {"Bass",   0.5f},
    {"Drive",  0.6f},
};
// Drive works twice: as it rises the gain grows, and the low pass in front of the clipper falls
// from 5000 to 1200 Hz, so a harder driven triode gets fewer highs.
constexpr Stage kTubeDriver2[] = {
    gain(map("Drive", tubeDrive)),
    onePoleHighPass(1000),
    onePoleLowPass(range("Drive", 5000, 1200)),
    up(), antiAlias(), triode(1, 0.25), antiAlias(), down(),
    dcPole(0.997),
    highShelf(range("Treble", 0, 10), 2000, 3),
    peak(range("Bass", 4, 16), range("Bass", 100, 60), 0.1),
    taper(0, "Level"),
    gain(0.36),
};

// With a taper between 0 and 1 this only turns down: -38 dB at a taper of 0, 0 dB at 1.
float shredGain(float knob) { return dbToGain(38.0f * KnobTaper::gainAt(5, knob) - 38.0f); }
// The contour first cuts more and more of the middle, then moves the cut up and makes it narrow.
float upperHalf(float knob) { return 2.0f * std::max(0.0f, knob - 0.5f); }
// The two halves must meet at 0.5, or the sound would jump there: -3 * 0.5 - 2 = -3.5, and the
// upper formula starts from -3.5 because upperHalf(0.5) is 0. At 0.75 it gives -16.5 * 0.5 - 3.5 =
// -11.75 dB, at 1 it gives -20 dB.
float contourDb(float knob) { return knob < 0.5f ? -3.0f * knob - 2.0f : -16.5f * upperHalf(knob) - 3.5f; }
// The halves meet at 300 Hz; 0.75 gives 500 Hz and 1 gives 700 Hz.
float contourHz(float knob) { return knob < 0.5f ? 200.0f * knob + 200.0f : 400.0f * upperHalf(knob) + 300.0f; }
float contourQ(float knob) { return 0.4f * upperHalf(knob) + 0.2f; }

constexpr ParamRow kShredControls[] = {
    {"Gain",    0.6f},
    {"Bass",    0.5f},
    {"Contour", 0.5f},
    {"Treble",  0.5f},
    ParamRow{"Level",   0.6f}.startingAt(0.36f),
};
constexpr Stage kShredMaster[] = {
    onePoleLowPass(1200),
    onePoleHighPass(1000),
    gain(map("Gain", shredGain)),
    up(), antiAlias(), diodes(3), antiAlias(), down(),
    dcPole(0.997),
    lowShelf(range("Bass", -22, -14), 100, 2),
    highShelf(range("Treble", -12, 0), 2000, 2),
    lowShelf(-3.5, 4000, 2.5),
    peak(map("Contour", contourDb), map("Contour", contourHz), map("Contour", contourQ)),
    taper(0, "Level"),
};

constexpr ParamRow kEarlyShredControls[] = {
    {"Gain",    0.6f},
    {"Bass",    0.5f, Control::CentredKnob},
    {"Contour", 0.5f},
    {"Treble",  0.5f, Control::CentredKnob},
    {"Level",   0.6f},
};
// Contour only deepens a cut at 1000 Hz, from 0 to -9 dB. The 6 dB cut at 500 Hz stays, so the
// middle is hollow even with the knob at 0.
constexpr Stage kEarlyShredMaster[] = {
    taper(1, "Gain"),
    onePoleHighPass(154),
    up(), antiAlias(), diodes(3), antiAlias(), down(),
    dcPole(0.997),
    peak(range("Bass", -9, 9), 120, 1),
    peak(range("Treble", -9, 9), 3500, 1),
    peak(-6, 500, 1),
    peak(range("Contour", 0, -9), 1000, 1),
    taper(0, "Level"),
    gain(0.3),
};

constexpr ParamRow kOrrelControls[] = {
    {"Gain",   0.6f},
    centredRow("Bass", text::decibels<-12, 12>),
    centredRow("Middle", text::decibels<-12, 12>),
    centredRow("Treble", text::decibels<-12, 12>),
    {"Level",  0.6f},
};
// The lows are cut before the clippers and given back behind them: palm mutes stay tight.
constexpr Stage kOrrel[] = {
    highPass(130, 0.6),
    onePoleHighPass(600),
    gain(map("Gain", sweep<12, 52>)),
    up(), antiAlias(),
    roundClipper(1, 1.5), onePoleHighPass(180), onePoleLowPass(4500), gain(12), roundClipper(1, 1),
    antiAlias(), down(),
    dcBlock(30),
    peak(9, 115, 0.8),
    lowPass(4800, 0.8),
    lowShelf(range("Bass", -12, 12), 170, 3),
    peak(range("Middle", -12, 12), 700, 0.7),
    highShelf(range("Treble", -12, 12), 2800, 3),
    taper(0, "Level"),
    gain(0.23),
};

}  // namespace

// driveDesigns.h declares these names extern, which gives them external linkage; a constexpr
// variable alone would be private to this file. The spelling, down to the case of the first
// letter, must match the header, or the pedal table can't be linked.
constexpr CircuitDesign fxDistortionOCD =       {kDistortionOCDControls, kDistortionOCD};
constexpr CircuitDesign fxFulltoneOCD =         {kFulltoneControls,      kFulltoneOCD};
constexpr CircuitDesign FxMetalZoneMT2 =        {kMetalControls,         kMetalZone};
constexpr CircuitDesign FxProCoRat =            {kProCoRatControls,           kProCoRat};
constexpr CircuitDesign fxBKTubeDriver =        {kTubeDriverControls,    kTubeDriver};
constexpr CircuitDesign fxBKTubeDriverVantle2 = {kTubeDriver2Controls,   kTubeDriver2};
constexpr CircuitDesign fxShredMasterVantle2 =  {kShredControls,         kShredMaster};
constexpr CircuitDesign fxFulltoneOCDVantle2 =  {kFulltoneControls,      kFulltoneOCD2};
// The earlier chain belongs to the plain name; kShredMaster goes to fxShredMasterVantle2.
constexpr CircuitDesign fxShredMaster =         {kEarlyShredControls,    kEarlyShredMaster};
constexpr CircuitDesign fxDistortionOrrel =     {kOrrelControls,         kOrrel};
