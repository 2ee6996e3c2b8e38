/*
 * Builds three channels from one function that holds the shared order of stages, with a Channel
 * giving the input cut, the two drives and the closing filters. All three use the same cabinet and
 * the same preamp table. Only the first channel has a Lead switch, so only its drives refer to
 * one.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// The three channels of one boutique amplifier.
using namespace stage;
// clang-format off

namespace {

// The drives are Amounts so that a switch can choose them; the floats stay fixed for a channel.
struct Channel {
    float inputHz;
    Amount firstDrive, secondDrive;
    float shelfSlope, boostDb;
};
// Presence is a switch that picks one of two knob positions, 0.9 or 0.5. Mid cut keeps its depth
// of 6 dB and only moves the centre, from 560 to 780 Hz when on.
constexpr auto gurusChain(const Channel& channel) {
    return std::array{
        onePoleHighPass(channel.inputHz),
        knob("Gain", &kJcm800Preamp),
        up(),
        antiAlias(),
        triode(channel.firstDrive, 0.123),
        dcBlock(40),
        lowShelf(-8.5, 2200, 2),
        triode(channel.secondDrive, 0.12),
        antiAlias(),
        down(),
        dcBlock(10),
        knob(pick("Presence", fromHalf, 0.9, 0.5), &kPresence),
        tone(Tonestack::JCM800, "Bass", "Middle", "Treble"),
        peak(-6, pick("Mid cut", fromHalf, 780, 560), 0.7),
        taper(3, "Master"),
        sag({.attackSeconds = 0.005, .releaseSeconds = 0.075, .threshold = 0.14962357, .ratio = 6.5}),
        highShelf(2.5, 3500, channel.shelfSlope),
        peak(7, 58, 6),
        peak(channel.boostDb, 100, 1),
    };
}

// Presence starts at 0.64, which is past the half, so the chain reads it as on and uses 0.9.
constexpr ParamRow kCleanControls[] = {
    dial("PreampVol",   "Gain",     0.7),
    dial("Master",      "Master",   0.6).startingAt(0.535),
    dial("Bass",        "Bass",     0.6),
    dial("Middle",      "Middle",   0.4),
    dial("Treble",      "Treble",   0.7),
    toggle("Lead",      "Lead",     1),
    toggle("Freq",      "Mid cut",  0),
    toggle("Presence",  "Presence", 0.64),
};
constexpr ParamRow kOtherControls[] = {
    dial("PreampVol",   "Gain",     0.7),
    dial("Master",      "Master",   0.4).startingAt(0.34),
    dial("Bass",        "Bass",     0.5),
    dial("Middle",      "Middle",   0.5),
    dial("Treble",      "Treble",   0.5),
    toggle("Freq",      "Mid cut",  0),
    toggle("Presence",  "Presence", 1),
};
constexpr auto kCrunchControls = startingAt(kOtherControls, "Master", 0.36);

// Lead raises the first drive from 6.31 to 17.78, about 9 dB, and the second from 6.31 to 10,
// about 4 dB.
constexpr auto kClean = gurusChain({
    .inputHz = 184,
    .firstDrive = pick("Lead", fromHalf, 17.782795, 6.3095737),
    .secondDrive = pick("Lead", fromHalf, 10, 6.3095737),
    .shelfSlope = 2, .boostDb = 8.5,
});
constexpr auto kCrunch = gurusChain({
    .inputHz = 154, .firstDrive = 5.0118723, .secondDrive = 6.3095737,
    .shelfSlope = 2, .boostDb = 4.5,
});
// Uses kOtherControls as it stands, while the channel before it has a copy with Master starting at
// 0.36.
constexpr auto kSexy = gurusChain({
    .inputHz = 54, .firstDrive = 3.9810717, .secondDrive = 3.9810717,
    .shelfSlope = 3, .boostDb = 4.5,
});

}  // namespace

constexpr AmpDesign ampGurusClean =  {kCleanControls,  kClean,  cabinet(20, 512), 0.8, -7.4};
constexpr AmpDesign ampGurusCrunch = {kCrunchControls, kCrunch, cabinet(20, 512), 0.8, 2.7};
constexpr AmpDesign ampGurusSexy =   {kOtherControls,  kSexy,   cabinet(20, 512), 0.8, 5.4};
