/*
 * Describes three versions of one clean amplifier that all run the same chain. Volume and tone
 * come first, then a single pushPull stage between up() and down(), then sag and closing filters.
 * The first two versions differ only in their cabinet and last number; the third has no cabinet
 * and adds a switch for each section of the chain.
 */
#include "effects/amps/ampDesigns.h"

// Clean transistor combos.
using namespace stage;
// clang-format off

namespace {

constexpr GainKnobTable kJc120Preamp = {{
    {0.048,    0.040845, 0.322845,  310, 5790},
    {0.100734, 0.088734, 0.624734, 1170, 5800},
    {0.272041, 0.260041, 0.872041, 1640, 4480},
    {0.581764, 0.569764, 0.897764, 1460, 4260},
    {0.908182, 0.908182, 0.908182,  110, 3000},
}};
constexpr ParamRow kControls[] = {
    toggle("Bright",  "Bright", 0),
    dial("PreampVol", "Volume", 0.6).startingAt(0.38),
    dial("Treble",    "Treble", 0.4),
    dial("Middle",    "Middle", 0.8),
    dial("Bass",      "Bass",   0.6),
};
// Repeats the five rows of kControls with a lower start for Volume, 0.18 for 0.38, and adds the
// section switches.
constexpr ParamRow kUlvo2Controls[] = {
    toggle("Bright",  "Bright", 0),
    dial("PreampVol", "Volume", 0.6).startingAt(0.18),
    dial("Treble",    "Treble", 0.4),
    dial("Middle",    "Middle", 0.8),
    dial("Bass",      "Bass",   0.6),
    toggle("Knob",    "Preamp", 1),
    toggle("Knob",    "Tone",   1),
    toggle("Knob",    "Power",  1),
    spare(),
};
// The tone circuit is the one deluxe.cpp uses, but its middle slot has a real Middle knob here
// instead of Volume. Bright needs exactly 1 to bring in its shelf, so a value in between leaves it
// out.
constexpr Stage kChain[] = {
    section("Preamp", -20),
    dcBlock(20),
    lowShelf(-15, 560, 2),
    knob("Volume", &kJc120Preamp),
    section("Tone", -12.5),
    tone(Tonestack::Dlx65, "Bass", "Middle", "Treble"),
    always(),
    highShelf(6, 1500, 2).when("Bright", exactlyOne),
    section("Power", 23),
    up(),
    antiAlias(),
    pushPull(3.9810717, 0.1369),
    antiAlias(),
    down(),
    dcBlock(20),
    sag({.attackSeconds = 0.05, .releaseSeconds = 0.15, .threshold = 0.4466836, .ratio = 3}),
    peak(-0.95, 504, 0.71),
    highShelf(0.2, 2700, 2),
    highPass(94, 1.2),
};

}  // namespace

constexpr AmpDesign ampJC120 =            {kControls,      kChain, cabinet(23, 512),          0.9, -3.2};
constexpr AmpDesign ampJC120Brannt =      {kControls,      kChain, cabinet(28, perRate(512)), 0.9, -6.4};
constexpr AmpDesign ampJC120BranntUlvo2 = {kUlvo2Controls, kChain, noCabinet(),               8};
