/*
 * Describes four amplifiers as constant data: the controls, the chain of stages in the order the
 * signal takes, and the tables behind the gain knobs. A stage names a control by the second string
 * of its row, such as "Gain" and not "PreampVol", so renaming one means changing both places. The
 * designs at the end tie each set together with a cabinet and two closing figures.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// British amplifiers that chime and crunch.
using namespace stage;
// clang-format off

namespace {

// The columns are those of kPresence: low, middle, high and two frequencies. The first row favours
// the highs five to one, 0.015 against 0.003; the last treats all three bands alike.
constexpr GainKnobTable kAc30Preamp = {{
    {0.003,       0.003,       0.015,       300, 3200},
    {0.009671493, 0.008538621, 0.0345947,  1900, 4790},
    {0.042489212, 0.039090592, 0.17163675, 1650, 6800},
    {0.2453199,   0.24154367,  0.4435727,  2120, 6330},
    {0.9949609,   0.9949609,   0.9949609,    35, 3200},
}};
constexpr ParamRow kAc30Controls[] = {
    dial("PreampVol",      "Gain",     0.55),
    dial("Treble",         "Treble",   0.65),
    dial("Bass",           "Bass",     0.45),
    dial("Presence",       "Presence", 0.05),
    dial("Master",         "Master",   0.7).startingAt(0.54),
    toggle("Boost Swtich", "Boost",    1),
};
// The triodes distort and so make new harmonics, which would fold back as false tones at the plain
// rate. That is why they stay between up() and down(), with an antiAlias() at either end. Just one
// of the two shelves at 3184 Hz runs at a time: 3.5 with Boost on, -6.5 with it off.
constexpr Stage kAc30Chain[] = {
    knob("Gain", &kAc30Preamp),
    lowShelf(-6, 500, 4).when("Boost", wholeOne),
    up(),
    antiAlias(),
    triode(3.9810717, 0.53),
    dcPole(0.997),
    highShelf(3.5, 3184, 2).when("Boost", wholeOne),
    highShelf(-6.5, 3184, 2).unless("Boost", wholeOne),
    triode(7.0794578, 0.12328),
    antiAlias(),
    down(),
    dcPole(0.997),
    tone(Tonestack::AC30TB, "Bass", 0.5, "Treble"),
    taper(0, "Master"),
    knob("Presence", &kAc30Presence),
    sag({.attackSeconds = 0.001, .releaseSeconds = 0.02, .threshold = 0.1428894, .ratio = 4.5}),
    peak(-3.33, 500, 0.42),
    highShelf(8.18, 3000, 2),
    peak(2.86, 100, 0.7),
};

// The lows are 0 in the first and last rows, and never pass 0.014338 between them.
constexpr GainKnobTable kDc30Preamp = {{
    {0,        0.007,    0.01,     2110, 3100},
    {0.004,    0.017659, 0.113659,  400, 4880},
    {0.004,    0.085914, 0.473914,  450, 5180},
    {0.014338, 0.466338, 0.838338,  640, 4490},
    {0,        1,        1,         620, 2000},
}};
constexpr ParamRow kDc30Controls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Treble",    "Treble",   0.7),
    dial("Presence",  "Presence", 0.1),
    dial("Master",    "Master",   0.6).startingAt(0.46),
};
// Gain works twice here: it drives the preamp table and also takes the middle's place in the tone
// stack, so changing its range moves both.
constexpr Stage kDc30Chain[] = {
    knob("Gain", &kDc30Preamp),
    up(),
    antiAlias(),
    triode(1.5848932, 0.53),
    dcBlock(40),
    triode(5.0118723, 0.12328),
    antiAlias(),
    down(),
    dcBlock(10),
    tone(Tonestack::DC30, "Bass", "Gain", "Treble"),
    taper(3, "Master"),
    knob("Presence", &kAc30Presence),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.075, .threshold = 0.14962357, .ratio = 6.5}),
    highShelf(6.5, 2000, 2.7),
    peak(-2.95, 470, 0.67),
    peak(3, 100, 1),
};

constexpr GainKnobTable kHiwattPreamp = {{
    {0.0004, 0.003, 0.005, 90, 3010},
    {0.015,  0.024, 0.024, 80, 3020},
    {0.119,  0.14,  0.14,  60, 3060},
    {0.48,   0.52,  0.52,  70,  710},
    {0.98,   0.98,  0.99,  35, 3220},
}};
constexpr ParamRow kHiwattControls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Treble",    "Treble",   0.7),
    dial("Middle",    "Middle",   0.4),
    dial("Master",    "Master",   0.7).startingAt(0.55),
    dial("Presence",  "Presence", 0.64),
    toggle("Bright",  "Bright",   0),
};
// One of the two Bright stages is always in the path: the shelf when it is on, the low-pass when
// it is off, which is the default.
constexpr Stage kHiwattChain[] = {
    onePoleHighPass(194),
    onePoleLowPass(3800),
    knob("Gain", &kHiwattPreamp),
    highShelf(6, 3500, 4).when("Bright"),
    lowPass(2300, 0.7).unless("Bright"),
    up(),
    antiAlias(),
    triode(3.9810717, 0.123),
    dcBlock(40),
    triode(3.9810717, 0.12),
    antiAlias(),
    down(),
    dcBlock(10),
    gain(3),
    knob("Presence", &kPresence),
    tone(Tonestack::DR103, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.075, .threshold = 0.14962357, .ratio = 6.5}),
    lowShelf(5, 180, 3),
};

constexpr GainKnobTable kAd30Clean32000 = {{
    {0.0288,    0.024507,  0.193707,   310, 5790},
    {0.0604404, 0.0532404, 0.3748404, 1170, 5800},
    {0.1632246, 0.1560246, 0.5232246, 1640, 4480},
    {0.2327056, 0.2279056, 0.3591056, 1460, 4260},
    {0.9882002, 0.9882002, 0.9882002,  110, 3000},
}};
// Differs from the table above in its last row alone, 0.9971838 for 0.9882002.
constexpr GainKnobTable kAd30Clean = {{
    kAd30Clean32000[0],
    kAd30Clean32000[1],
    kAd30Clean32000[2],
    kAd30Clean32000[3],
    {0.9971838, 0.9971838, 0.9971838, 110, 3000},
}};
constexpr GainKnobTable kAd30Drive = {{
    {0.001,      0.001,     0.004,       500, 2910},
    {0.001,      0.001,     0.04864856,  500, 3220},
    {0.001,      0.105265,  0.308881,   2250, 5790},
    {0.001,      0.5565695, 0.3784055,  1300, 3720},
    {0.01222611, 0.7984101, 0.3600701,   880, 2210},
}};
// The place in the array is what drive(1, 0) picks in the chain: 0 is clean and 1 is drive. Both
// arrays have to keep that order.
constexpr GainKnobTable kAd30Preamps[] = {kAd30Clean, kAd30Drive};
constexpr GainKnobTable kAd30Preamps32000[] = {kAd30Clean32000, kAd30Drive};
constexpr ParamRow kAd30Controls[] = {
    dial("Master",    "Master", 0.7).startingAt(0.64),
    dial("Treble",    "Treble", 0.7),
    dial("Middle",    "Middle", 0.4),
    dial("Bass",      "Bass",   0.6),
    dial("PreampVol", "Gain",   0.6),
    toggle("Knob",    "Drive",  1),
};
// The figure for drive comes first: drive(320, 150) is 320 with the switch on and 150 with it off.
constexpr Amount drive(float on, float off) { return pick("Drive", fromHalf, on, off); }
// The switch changes the whole voicing at once: preamp table, shelves and both triodes. The first
// triode's leading figure goes from about 2 to 35.5, nearly eighteen times as much.
constexpr Stage kAd30Chain[] = {
    lowShelf(-6, drive(320, 150), 2),
    knob("Gain", {kAd30Preamps, kAd30Preamps32000}, drive(1, 0)),
    up(),
    antiAlias(),
    triode(drive(35.48134, 1.9952623), drive(0.07, 0.12)),
    dcBlock(20),
    highShelf(drive(-8.5, -1), drive(2200, 3500), 2),
    triode(drive(9.440609, 3.9810717), drive(0.03, 0.12)),
    antiAlias(),
    down(),
    dcBlock(20),
    tone(Tonestack::AD30, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    highShelf(2.44, 3000, 2),
    peak(4.84, 95, 1),
    peak(-4.18, 249, 0.52),
};

}  // namespace

// A constexpr object is private to its file unless it was declared extern before. The include of
// ampDesigns.h does that, and without it other files couldn't link to these designs.
constexpr AmpDesign ampAC30TB =        {kAc30Controls,   kAc30Chain,   cabinet(18, 512), 3, -4.1};
constexpr AmpDesign ampMatchlessDC30 = {kDc30Controls,   kDc30Chain,   cabinet(38, 512), 2, -5.1};
constexpr AmpDesign ampHiwatt103 =     {kHiwattControls, kHiwattChain, cabinet(39, 512), 1, -5.4};
// The figures after the controls and chain may depend on circumstances too: here one follows the
// Drive switch and one the sample rate.
constexpr AmpDesign ampAD30 =          {kAd30Controls,   kAd30Chain,
                                        cabinet(25, at32000(256, 512)), drive(0.5, 0.8), -6.7};
