/*
 * Describes three bass amplifiers as constant tables of controls and stages, joined into designs
 * at the end. The stages find their controls by label, and small functions turn the positions of
 * three-way switches into a frequency or a text. All three chains share the same sag stage; two
 * designs share the speaker filters, and the third has its tone filters at the end of its own
 * chain and no cabinet.
 */
#include "effects/amps/ampDesigns.h"

// Tube bass amplifiers. A fixed row of filters stands in for the cabinet.
using namespace stage;
// clang-format off

namespace {

// Shared by all three chains, so new times or a new threshold change every amplifier here.
constexpr Stage kSag = sag({.attackSeconds = 0.05, .releaseSeconds = 0.2, .threshold = 0.44309822, .ratio = 3});
constexpr Stage kSpeaker[] = {
    peak(3, 88.7, 2),
    peak(-5, 120, 4),
    highShelf(1, 1000, 4),
    peak(-12, 410, 0.78),
    peak(-5, 1880, 2),
    peak(3, 5000, 1),
    lowPass(3070, 1),
    highPass(81, 1.08),
};

// The middle position gives 400 Hz, the upper one 800 and the lower one 200. Both the filter and
// svtMiddleText use this function, so the text can't drift from the sound.
constexpr float svtMiddleHz(float stop) {
    return exactlyHalf(stop) ? 400 : aboveHalf(stop) ? 800 : 200;
}
std::wstring svtMiddleText(float stop) { return text::plainHertz(svtMiddleHz(stop)); }
std::wstring svtLowText(float stop) {
    return exactlyHalf(stop) ? L"Flat" : aboveHalf(stop) ? L"Scoop" : L"Cut";
}
constexpr ParamRow kSvtControls[] = {
    toggle("Bright ",    "Bright",     1),
    toggle("Ultra High", "Ultra high", 0.5),
    threeWay("Mid",      "Mid freq",   0.5).shownAs(svtMiddleText),
    threeWay("Ultra Lo", "Ultra low",  0.5).shownAs(svtLowText),
    dial("PreampVol",    "Volume",     0.7).startingAt(0.32),
    centred("Treble",    "Treble",     0.6),
    centred("Middle",    "Middle",     0.4),
    centred("Bass",      "Bass",       0.6),
};
// Ultra low works through three filters: its lower position, "Cut", brings in the high pass at 111
// Hz, and its upper one, "Scoop", the high pass at 23.3 Hz with the dip at 544 Hz. All switches
// act before Volume and pushPull, so they also change what drives the tubes.
constexpr Stage kSvtChain[] = {
    dcBlock(20),
    highShelf(9, 3500, 4).when("Bright"),
    highPass(111, 0.48).unless("Ultra low", fromHalf),
    highPass(23.3, 0.707).when("Ultra low"),
    peak(-18.7, 544, 0.99).when("Ultra low"),
    lowShelf(12, 1000, 2).when("Ultra high"),
    taper(3, "Volume"),
    peak(range("Bass", -15, 15), 82, 1),
    peak(range("Middle", -15, 15), map("Mid freq", svtMiddleHz), 1),
    peak(range("Treble", -15, 15), 4500, 0.5),
    pushPull(4.466836, 0.2),
    dcBlock(20),
    kSag,
    peak(4.5, 200, 1.14),
    lowPass(8130, 0.71),
};

constexpr ParamRow kAd200Controls[] = {
    dial("Knob", "Master", 0.6).startingAt(0.23),
    dial("Knob", "Treble", 0.6),
    dial("Knob", "Middle", 0.4),
    dial("Knob", "Bass",   0.6),
    dial("Knob", "Gain",   0.7),
};
// Gain stands before both triodes and sets how hard they are driven. Master follows them and
// changes the level without changing their drive, though it still decides how much reaches kSag.
constexpr Stage kAd200Chain[] = {
    dcBlock(20),
    tone(Tonestack::Dlx65, "Bass", "Middle", "Treble"),
    taper(3, "Gain"),
    triode(2.818383, 0.53),
    dcBlock(20),
    triode(5.623413, 0.12328),
    dcBlock(20),
    taper(0, "Master"),
    kSag,
    peak(6.5, 100, 1),
    peak(-2.5, 500, 0.7),
    highShelf(3.5, 2500, 2),
};

// Channel 1 is a preamp's pair of tubes, channel 2 a power stage; in between there is no tube.
constexpr ParamRow kB15Controls[] = {
    dial("PreampVol", "Volume",    0.7).startingAt(0.275),
    centred("Treble", "Treble",    0.6),
    centred("Bass",   "Bass",      0.6),
    toggle("Channel", "Channel 2", 1),
};
constexpr Stage kB15Preamp[] = {
    triode(1.4125376, 0.53),
    dcBlock(40),
    triode(3.9810717, 0.12328),
};
constexpr Stage kB15Power[] = {unevenPushPull(7.943282, 10, 0.205)};
// The two levels exclude each other: below half only the preamp's is 1, above half only the power
// stage's. At exactly half both are 0, which would silence the sound, so the chain skips the whole
// section at that position.
constexpr Stage kB15Channels[] = {
    path(pick("Channel 2", fromHalf, 0, 1), kB15Preamp),
    path(pick("Channel 2", aboveHalf, 1, 0), kB15Power),
};
// The section runs from section() to always(), and what follows plays whatever the switch says.
// Between up() and down() the tubes run at the raised rate, with an anti-alias filter on either
// side of them.
constexpr Stage kB15Chain[] = {
    dcBlock(20),
    taper(1, "Volume"),
    peak(range("Bass", -12, 12), 82, 1),
    peak(range("Treble", -12, 12), 4000, 0.5),
    section("Channel 2").unless("Channel 2", exactlyHalf),
    up(),
    antiAlias(),
    paths(kB15Channels),
    antiAlias(),
    down(),
    always(),
    dcBlock(20),
    kSag,
    peak(3.5, 200, 1.1),
    highPass(81, 0.7),
    peak(-10, 541, 1.5),
    peak(3, 140, 1),
    highShelf(-11, 4000, 4),
    peak(-4, 300, 2),
    peak(6, 2900, 1),
    highShelf(-5, 8870, 4),
    lowPass(10000, 0.7),
};

}  // namespace

constexpr AmpDesign ampSVT =   {kSvtControls,   kSvtChain,   row(kSpeaker), 1.5};
constexpr AmpDesign ampAD200 = {kAd200Controls, kAd200Chain, row(kSpeaker), 6.5};
constexpr AmpDesign ampB15 =   {kB15Controls,   kB15Chain,   noCabinet(),   1};
