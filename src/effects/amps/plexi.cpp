/*
 * Describes five amplifiers as control tables joined to chains, a cabinet and closing numbers.
 * Each chain cuts lows, sets the gain, drives two tubes between up() and down(), and then applies
 * presence, tone, Master and sag before the last filters. Two designs share one chain function and
 * differ in whether presence has a knob. The gain tables partly build on each other, so an edit to
 * a shared row can change more than one amplifier.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// British heads that grow from crunch to lead.
using namespace stage;
// clang-format off

namespace {

constexpr GainKnobTable kPlexiPreamp = {{
    {0,          0,          0.0035, 510, 3690},
    {0.00645175, 0.02745175, 0.25,   130, 3510},
    {0.01348625, 0.07298625, 0.25,   120, 1790},
    {0.092055,   0.246055,   0.5,    100, 1180},
    {0.215278,   0.649278,   1,       60, 1030},
}};

// The argument is either the name of a control or a fixed position, so one function serves a panel
// with a Presence knob and one without. Unlike in the other chains here, presence comes after the
// tone circuit.
constexpr auto plexiChain(Amount presence) {
    return std::array{
        onePoleHighPass(244),
        knob("Gain", &kPlexiPreamp),
        up(),
        antiAlias(),
        triode(5.3088446, 0.123),
        dcBlock(20),
        triode(5.0118723, 0.01369),
        antiAlias(),
        down(),
        dcBlock(20),
        tone(Tonestack::JCM800, "Bass", "Middle", "Treble"),
        knob(presence, &kPresence),
        taper(0, "Master"),
        sag({.attackSeconds = 0.005, .releaseSeconds = 0.065, .threshold = 0.2660725, .ratio = 6.5}),
        lowPass(7500, 0.95),
        highShelf(-4, 600, 0.54),
    };
}

constexpr ParamRow kPlexiControls[] = {
    dial("Presence",  "Presence", 0.64),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.4),
    dial("Treble",    "Treble",   0.6),
    dial("Master",    "Master",   0.7).startingAt(0.59),
    dial("PreampVol", "Gain",     0.6),
};
constexpr auto kPlexiChain = plexiChain("Presence");

constexpr ParamRow kPlexiNewControls[] = {
    dial("PreampVol", "Gain",   0.6),
    dial("Treble",    "Treble", 0.6),
    dial("Middle",    "Middle", 0.4),
    dial("Bass",      "Bass",   0.6),
    dial("Master",    "Master", 0.7).startingAt(0.57),
};
// Holds presence at 0.64, where the knob of kPlexiControls stands by default, because
// kPlexiNewControls has no row of that name to look up.
constexpr auto kPlexiNewChain = plexiChain(0.64);

constexpr ParamRow kJcm800Controls[] = {
    dial("Presence",  "Presence", 0.64),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.4),
    dial("Treble",    "Treble",   0.7),
    dial("Master",    "Master",   0.7).startingAt(0.61),
    dial("PreampVol", "Gain",     0.7),
    toggle("Knob",    "Boost",    0),
};
// Boost acts on the second tube only, raising its drive from 5.01 to 12.59, about 8 dB. The first
// tube's drive stays at 12.59 either way.
constexpr Stage kJcm800Chain[] = {
    onePoleHighPass(184),
    knob("Gain", &kJcm800Preamp),
    up(),
    antiAlias(),
    triode(12.589254, 0.123),
    dcBlock(40),
    lowShelf(-8.5, 2200, 2),
    triode(pick("Boost", fromHalf, 12.589254, 5.0118723), 0.12),
    antiAlias(),
    down(),
    dcBlock(10),
    knob("Presence", &kPresence),
    tone(Tonestack::JCM800, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.075, .threshold = 0.14962357, .ratio = 6.5}),
    highShelf(-1.44, 2000, 2),
    peak(7, 58, 6),
    peak(8.5, 100, 1),
};

constexpr GainKnobTable kJcm900Preamp = {{
    kJcm800Preamp[0],
    kJcm800Preamp[1],
    kJcm800Preamp[2],
    {0.223251, 0.226051, 0.7, 80, 1390},
    kJcm800Preamp[4],
}};
constexpr ParamRow kJcm900Controls[] = {
    dial("Presence",  "Presence", 0.64),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.4),
    dial("Treble",    "Treble",   0.7),
    dial("Master",    "Master",   0.7).startingAt(0.615),
    dial("PreampVol", "Gain",     0.65),
};
// Three filters shape the signal before the gain knob, so they change what the tubes distort and
// not just the final tone. Between the tubes a low-pass at 2500 Hz takes the place of the shelf
// used in kJcm800Chain.
constexpr Stage kJcm900Chain[] = {
    lowShelf(-6.64, 739, 4),
    peak(-5, 1000, 0.13),
    highShelf(-5.9, 4100, 4),
    knob("Gain", &kJcm900Preamp),
    up(),
    antiAlias(),
    triode(12.589254, 0.12),
    dcBlock(40),
    lowPass(2500, 0.7),
    triode(10, 0.123),
    antiAlias(),
    down(),
    dcBlock(10),
    knob("Presence", &kPresence),
    tone(Tonestack::JCM800, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    sag({.attackSeconds = 0.01, .releaseSeconds = 0.085, .threshold = 0.12302688, .ratio = 3.5}),
    lowPass(7800, 0.95),
    highShelf(4.2, 3000, 2),
    peak(3.5, 100, 1),
};

// Boost is on by default here, but off in kJcm800Controls.
constexpr ParamRow kGh50Controls[] = {
    dial("Presence",  "Presence", 0.64),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.4),
    dial("Treble",    "Treble",   0.7),
    dial("Master",    "Master",   0.7).startingAt(0.605),
    dial("PreampVol", "Gain",     0.6),
    toggle("Knob",    "Boost",    1),
};
// Gain is a plain taper here, with no table behind it, so the knob changes level without moving
// any filter. Boost doubles both drives, 5.01 / 2.51 and 10 / 5.01, which adds about 12 dB over
// the two tubes.
constexpr Stage kGh50Chain[] = {
    onePoleHighPass(154),
    taper(3, "Gain"),
    up(),
    antiAlias(),
    triode(pick("Boost", fromHalf, 5.0118723, 2.5118864), 0.123),
    dcBlock(60),
    triode(pick("Boost", fromHalf, 10, 5.0118723), 0.12),
    antiAlias(),
    down(),
    dcBlock(15),
    knob("Presence", &kPresence),
    tone(Tonestack::JCM800, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.075, .threshold = 0.14962357, .ratio = 6.5}),
    highShelf(2.5, 2000, 2.7),
    peak(-2.95, 470, 0.67),
    peak(4, 100, 1),
};

}  // namespace

// The first two designs share cabinet and closing numbers, so at the default knob positions they
// differ only in where Master starts.
constexpr AmpDesign ampPlexi =        {kPlexiControls,    kPlexiChain,    cabinet(3, 512),  1.5, -3.4};
constexpr AmpDesign ampPlexiNewCtrl = {kPlexiNewControls, kPlexiNewChain, cabinet(3, 512),  1.5, -3.4};
constexpr AmpDesign ampJCM800 =       {kJcm800Controls,   kJcm800Chain,   cabinet(20, 512), 1, -5.1};
constexpr AmpDesign ampJCM900 =       {kJcm900Controls,   kJcm900Chain,   cabinet(24, 513), 0.8, -5.4};
constexpr AmpDesign ampLaneyGH50 =    {kGh50Controls,     kGh50Chain,     cabinet(3, 512),  1, -8.2};
