/*
 * Describes four related amplifiers as constant tables of controls and stages, joined into designs
 * at the end. Each chain shapes the tone first, drives the same tubes between up() and down(), and
 * then passes the same sag stage and a few closing filters. The tubes and the sag are single
 * constants, so a change to either reaches all four, while the last two designs share a whole
 * chain.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// American clean amplifiers.
using namespace stage;
// clang-format off

namespace {

// The twins' tubes run without anti-alias filters: that edge belongs to their sound.
constexpr Stage kTwinTubes = pushPull(89.12509, 0.205);
constexpr Stage kTwinSag = sag({.attackSeconds = 0.005, .releaseSeconds = 0.2, .threshold = 0.35196543, .ratio = 3.5});

constexpr ParamRow kTwinControls[] = {
    dial("PreampVol", "Volume", 0.6).startingAt(0.52),
    dial("Treble",    "Treble", 0.63),
    dial("Middle",    "Middle", 0.6),
    dial("Bass",      "Bass",   0.6),
    toggle("Knob",    "Bright", 1),
};
// Bright chooses between two shelves at the same frequency: when() and unless() use the same test,
// so exactly one of them plays. Volume acts ahead of the tone stack and the tubes, and without a
// Master it alone sets both drive and loudness.
constexpr Stage kTwinChain[] = {
    highShelf(1.5, 3184, 2).when("Bright"),
    highShelf(-3.5, 3184, 2).unless("Bright"),
    lowShelf(-6.5, 84, 4),
    knob("Volume", &kTwinPreamp),
    tone(Tonestack::Dlx65, "Bass", "Middle", "Treble"),
    up(),
    kTwinTubes,
    down(),
    dcBlock(20),
    kTwinSag,
    peak(-1.5, 504, 0.71),
    highShelf(3.1, 3000, 2),
    highPass(95, 0.7),
};

constexpr ParamRow kTwinNewControls[] = {
    dial("PreampVol", "Volume", 0.6),
    dial("Treble",    "Treble", 0.63),
    dial("Middle",    "Middle", 0.6),
    dial("Bass",      "Bass",   0.6),
    dial("Knob",      "Master", 0.5).startingAt(0.36),
};
// Has no Bright switch, so the darker shelf is fixed. Master sits after the tubes and before the
// sag: turned down, it keeps their distortion but gives the sag less to act on.
constexpr Stage kTwinNewChain[] = {
    highShelf(-3.5, 3184, 2),
    lowShelf(-6.5, 84, 4),
    knob("Volume", &kTwinPreamp),
    tone(Tonestack::Dlx65, "Bass", "Middle", "Treble"),
    up(),
    kTwinTubes,
    down(),
    dcBlock(20),
    taper(0, "Master"),
    kTwinSag,
    peak(-1.5, 504, 0.71),
    highShelf(3.1, 3000, 2),
    highPass(95, 0.7),
};

constexpr ParamRow kTwinYskControls[] = {
    dial("PreampVol", "Volume", 0.6),
    dial("Bass",      "Bass",   0.6),
    dial("Middle",    "Middle", 0.6),
    dial("Treble",    "Treble", 0.63),
    dial("Knob",      "Master", 0.65).startingAt(0.49),
    toggle("Knob",    "Bright", 0),
};
// Adds switches named after the three sections of kTwinYskChain. kTwinYskControls lacks them yet
// uses the same chain, so section() has to accept a control that the list doesn't hold.
constexpr ParamRow kTwinYskUlvo2Controls[] = {
    dial("PreampVol", "Volume", 0.6),
    dial("Bass",      "Bass",   0.6),
    dial("Middle",    "Middle", 0.6),
    dial("Treble",    "Treble", 0.63),
    dial("Knob",      "Master", 0.5).startingAt(0.19),
    toggle("Knob",    "Bright", 0),
    toggle("Knob",    "Preamp", 1),
    toggle("Knob",    "Tone",   1),
    toggle("Knob",    "Power",  1),
    spare(),
};
// Each section() begins a part that lasts until the next one; "Power" runs to the end and so
// includes Master and the sag. Treble reaches the tone stack as 0.1 at the knob's lower end and
// 1.1 at the upper.
constexpr Stage kTwinYskChain[] = {
    section("Preamp", -23),
    highShelf(6, 2584, 2).when("Bright"),
    highShelf(-3.5, 2584, 2).unless("Bright"),
    lowShelf(-6.5, 84, 4),
    knob("Volume", &kTwinPreamp),
    section("Tone", -11.5),
    tone(Tonestack::Dlx65, "Bass", "Middle", range("Treble", 0.1, 1.1)),
    section("Power", 32),
    up(),
    kTwinTubes,
    down(),
    dcBlock(20),
    taper(0, "Master"),
    kTwinSag,
    peak(-1.5, 504, 0.71),
    highShelf(3.1, 3000, 2),
    lowShelf(-6.5, 135, 3),
};

}  // namespace

constexpr AmpDesign ampTwin =         {kTwinControls, kTwinChain, cabinet(30, 512), 0.3, -7.6};
constexpr AmpDesign ampTwinNewCtrl =  {kTwinNewControls, kTwinNewChain, cabinet(30, 512), 0.3, 1.9};
constexpr AmpDesign ampTwinYsk =      {kTwinYskControls, kTwinYskChain, cabinet(32, perRate(512)), 0.3, 3.6};
constexpr AmpDesign ampTwinYskUlvo2 = {kTwinYskUlvo2Controls, kTwinYskChain, noCabinet(), 4};
