/*
 * Describes overdrive pedals as constant data: a table of knobs and a chain of stages in the order
 * the sound takes, joined into a CircuitDesign at the end. Stages refer to knobs by the names in
 * the table, so a renamed row needs the same change in its chain. In these chains the bass is cut,
 * the clipper runs at a raised sample rate, and a tone filter and the level follow.
 */
#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Diode clippers behind a high-pass: the lows stay clean, the middle sings.
using namespace stage;
// clang-format off

namespace {

constexpr auto kTS9Controls = startingAt(kDriveToneLevel, "Level", 0.43f);
// The order around the clipper matters. Clipping makes new overtones, so the second antiAlias has
// to stand between diodes and down, or those above the lower rate's limit fold back as false
// notes. dcPole then takes away any offset the clipper leaves.
constexpr Stage kTS9[] = {
    gain(map("Drive", openDrive)),
    onePoleHighPass(720),
    up(), antiAlias(), diodes(2), antiAlias(), down(),
    dcPole(0.997),
    onePoleLowPass(723),
    knob("Tone", &kHumpTone),
    taper(0, range("Level", 0, 1.2)),
};

constexpr ParamRow kPage1Controls[] = {
    {"Drive", 0.6f},
    {"Tone",  0.5f},
    ParamRow{"Level", 1.0f}.startingAt(0.55f),
};
constexpr Stage kPage1[] = {
    taper(1, "Drive"),
    onePoleHighPass(500),
    up(), antiAlias(), diodes(2), antiAlias(), down(),
    dcPole(0.997),
    onePoleLowPass(1000),
    knob("Tone", &kHumpTone),
    taper(0, "Level"),
};

constexpr ParamRow kOverdriveProControls[] = {
    {"Drive",     0.6f},
    {"Tone",      0.6f},
    {"Level",     0.6f},
    {"Mid",       0.6f},
    switchRow("Mid Boost", 0.0f, text::offOn).lightingFirst(),
};
// The Mid peak stands in front of the diodes, so it changes which part of the sound distorts and
// not just the tone. The cut at 550 behind them is fixed.
constexpr Stage kOverdrivePro[] = {
    taper(1, "Drive"),
    peak(range("Mid", -3, 15), 750, 0.7).unless("Mid Boost", fromHalf),
    onePoleHighPass(500),
    up(), antiAlias(), diodes(2), antiAlias(), down(),
    dcBlock(50),
    onePoleLowPass(1000),
    peak(-3, 550, 0.65),
    knob("Tone", &kOpenTone),
    taper(0, "Level"),
};

constexpr ParamRow kKlonCentaurControls[] = {
    {"Gain",   0.6f},
    {"Treble", 0.6f, Control::CentredKnob},
    {"Level",  0.6f},
};
// This is a separate table with its own start for Level; the second model below still uses
// kKlonCentaurControls as it is.
constexpr auto kClearPushControls = startingAt(kKlonCentaurControls, "Level", 0.33f);
// The shelf takes 8 dB from the lows before the diodes and nothing restores it behind them. Treble
// is neutral in the middle: 0.5 gives 0 dB and 0.6 gives 1.6 dB.
constexpr Stage kKlonCentaur[] = {
    taper(0, "Gain"),
    highPass(150, 0.7),
    lowShelf(-8, 1000, 4),
    up(), antiAlias(), diodes(2, 0.5), antiAlias(), down(),
    dcBlock(20),
    onePoleLowPass(1200),
    highShelf(range("Treble", -8, 8), 1000, 4),
    taper(0, "Level"),
};

// The clean sound beside the clipper keeps the lows and the attack.
constexpr Stage kKlonCentaur2[] = {
    onePoleHighPass(25),
    keepDry(),
    onePoleHighPass(380),
    peak(range("Gain", 0, 6), 1000, 0.6),
    gain(map("Gain", sweep<4, 38>)),
    up(), antiAlias(), roundClipper(1, 1), antiAlias(), down(),
    dcBlock(20),
    onePoleLowPass(3600),
    mix(0.14, range("Gain", 2.4, 0.15)),
    highShelf(range("Treble", -8, 8), 1400, 2.5),
    taper(0, "Level"),
    gain(2.6),
};

// Earlier models of the same pedals. They filter only behind the clipper, which adds some grain.

float earlyDrive(float knob) { return 0.9f * KnobTaper::gainAt(1, knob) + 0.1f; }

constexpr ParamRow kDistortionTS9Controls[] = {
    {"Drive", 0.6f},
    {"Tone",  0.5f},
    ParamRow{"Level", 1.0f}.startingAt(0.55f),
};
// earlyDrive adds 0.1 to nine tenths of the taper, so a taper of 0 still leaves a gain of 0.1, and
// a taper of 1 gives 1.
constexpr Stage kDistortionTS9[] = {
    gain(map("Drive", earlyDrive)),
    onePoleHighPass(720),
    up(), diodes(1), antiAlias(), down(),
    dcPole(0.997),
    onePoleLowPass(723),
    knob("Tone", &kHumpTone),
    taper(0, range("Level", 0, 1.2)),
};

constexpr ParamRow kOverdriveControls[] = {
    {"Level", 0.5f},
    {"Tone",  0.6f},
    {"Drive", 0.6f},
};
constexpr Stage kOverdrive[] = {
    gain(map("Drive", earlyDrive)),
    onePoleHighPass(500),
    up(), diodes(1), antiAlias(), down(),
    dcBlock(50),
    peak(-10, 550, 0.65),
    knob("Tone", &kOpenTone),
    taper(0, "Level"),
};

}  // namespace

// A constexpr object at namespace scope is local to its file unless it was declared extern before,
// so a new design also needs such a declaration to be reached from elsewhere.
constexpr CircuitDesign FxTS9 =            {kTS9Controls,           kTS9};
constexpr CircuitDesign fxRMPage1Classic = {kPage1Controls,         kPage1};
constexpr CircuitDesign fxOverdrivePro =   {kOverdriveProControls,  kOverdrivePro};
constexpr CircuitDesign fxKlonCentaur =    {kClearPushControls,     kKlonCentaur};
constexpr CircuitDesign fxDistortionTS9 =  {kDistortionTS9Controls, kDistortionTS9};
constexpr CircuitDesign fxOverdrive =      {kOverdriveControls,     kOverdrive};
constexpr CircuitDesign fxKlonCentaurVantle2 = {kKlonCentaurControls, kKlonCentaur2};
