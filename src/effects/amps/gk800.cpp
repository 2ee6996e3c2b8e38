/*
 * Describes two bass amplifiers that share their four tone bands and their speaker filters and
 * differ in the stages around them. Volume comes before the bands in both chains, so a boosted
 * band drives the pushPull stage harder. That stage stands without up() and down() around it, and
 * a DC block follows it.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// Transistor bass amplifiers. A fixed row of filters stands in for the cabinet.
using namespace stage;
// clang-format off

namespace {

// Looked up by the second name of a row. From outside, HiMiddle therefore moves the band at 700 Hz
// and LoMiddle the one at 1000 Hz.
constexpr Stage kBands[] = {
    peak(range("Bass", -12, 12), 82, 1),
    peak(range("Low mid", -12, 12), 700, 1),
    peak(range("High mid", -12, 12), 1000, 1),
    peak(range("Treble", -12, 12), 4000, 0.5),
};
constexpr Stage kSpeaker[] = {
    lowShelf(3.5, 150, 3),
    peak(3, 200, 1.15),
    highShelf(-1, 2500, 2),
    highPass(80.7, 0.7),
    peak(-5, 63, 2),
    peak(-2, 165, 2),
    peak(-3, 857, 1),
    peak(-8, 514, 2),
    peak(-8, 298, 1),
    lowPass(6180, 0.7),
    peak(3, 2340, 0.7),
};

constexpr ParamRow kGk800Controls[] = {
    dial("Volume",       "Volume",     0.7).startingAt(0.69),
    centred("Treble",    "Treble",     0.6),
    centred("HiMiddle",  "Low mid",    0.4),  // the names outside have it the other way round
    centred("LoMiddle",  "High mid",   0.4),
    centred("Bass",      "Bass",       0.6),
    toggle("LoCut",      "Low cut",    0),
    toggle("HiBoostSW",  "High boost", 0),
    toggle("Knob",       "Contour",    1),
};
// Contour is one switch over three filters: a dip at 600 Hz with lifts at 50 and 6400 Hz. All
// three must keep the same condition, or the switch would leave part of the curve behind.
constexpr Stage kGk800Chain[] = {
    dcBlock(20),
    highPass(55, 0.25).when("Low cut"),
    peak(-11, 600, 0.6).when("Contour"),
    peak(2.5, 50, 0.277).when("Contour"),
    peak(3, 6400, 0.399).when("Contour"),
    highShelf(6, 1200, 2).when("High boost"),
    taper(3, "Volume"),
    row(kBands),
    pushPull(1, 0.2),
    dcBlock(20),
};

constexpr ParamRow kGk700Controls[] = {
    dial("Knob",    "Volume",   0.7).startingAt(0.59),
    dial("Knob",    "Contour",  0.6),
    dial("Knob",    "Presence", 0.6),
    centred("Knob", "Treble",   0.6),
    centred("Knob", "Low mid",  0.4),
    centred("Knob", "High mid", 0.4),
    centred("Knob", "Bass",     0.6),
};
// Contour is a knob here and its range runs downwards: 0 leaves 1200 Hz alone, and fully up cuts
// it by 14 dB.
constexpr Stage kGk700Chain[] = {
    dcBlock(20),
    taper(3, "Volume"),
    knob("Presence", &kPresence),
    peak(range("Contour", 0, -14), 1200, 0.7),
    row(kBands),
    pushPull(3.9810717, 0.2),
    dcBlock(20),
};

}  // namespace

constexpr AmpDesign ampGK800 = {kGk800Controls, kGk800Chain, row(kSpeaker), 3};
constexpr AmpDesign ampGK700 = {kGk700Controls, kGk700Chain, row(kSpeaker), 3.5};
