/*
 * Describes four designs in two families that use the same input filters, gain table, tubes and
 * sag. The first family gets its chain from a function; the second spells its chain out to add
 * section marks and two tone knobs before the tubes. Since the shared stages are constants,
 * changing one alters all four designs. Conditions such as the one on the treble cut are added
 * where a chain is built.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// American high gain.
using namespace stage;
// clang-format off

namespace {

// The tubes take these shapes by address, so they must stay objects with static storage; a
// temporary could not be used in a constexpr stage.
constexpr TubeShape kFirstTube = {
    0.08478, 1, 0.73988885, 0.07210508, -0.29875654, -0.9283828, -0.5848546};
constexpr TubeShape kSecondTube = {
    0.20388, 1, 0.72204185, 0.17466772, -0.049891353, -1.0101856, -0.8366326};

constexpr GainKnobTable kPreamp = {{
    {0.0004,      0.0004,      0.000616244,  150, 1700},
    {0.000948485, 0.001009674, 0.03830643,  1555, 3395},
    {0.01424234,  0.031070245, 0.48374084,   130, 2695},
    {0.11457332,  0.35352954,  0.8819257,    215, 1435},
    {0.21611628,  0.8858668,   0.82865196,   240,  720},
}};

// Both families share the way to the second tube. Nothing blocks what offset is left after it.
constexpr Stage kInputCut = lowPass(1920, 0.68);
constexpr Stage kInputShelf = lowShelf(-10.5, 344, 4);
constexpr Stage kFirst = triode(15.667511, 0.66, &kFirstTube);
// Has a fourth argument, 2.818383, that the first tube leaves at its default.
constexpr Stage kSecond = triode(21.627186, 0.67, &kSecondTube, 2.818383);
constexpr Stage kSag = sag({.attackSeconds = 0.005, .releaseSeconds = 0.02, .threshold = 0.23713738, .ratio = 5});

// Presence may be a control's name or a fixed position. The treble cut comes in as a finished
// Stage, so the caller decides whether a switch governs it. With no DC block after the second
// tube, an offset from it goes on into the presence and tone stages.
constexpr auto rectifierChain(Amount presence, Stage trebleCut) {
    return std::array{
        kInputCut,
        kInputShelf,
        knob("Gain", &kPreamp),
        up(),
        antiAlias(),
        kFirst,
        dcBlock(20),
        onePoleLowPass(1595),
        kSecond,
        antiAlias(),
        down(),
        knob(presence, &kPresence),
        tone(Tonestack::Rect2, "Bass", "Middle", "Treble"),
        taper(0, "Master"),
        kSag,
        peak(-6.19, 1000, 0.54),
        peak(3, 90, 1),
        trebleCut,
    };
}
constexpr Stage kTrebleCut = highShelf(-5.25, 2270, 2);

constexpr ParamRow kControls[] = {
    dial("Master",    "Master",   0.7).startingAt(0.635),
    dial("Presence",  "Presence", 0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.2),
    dial("Treble",    "Treble",   0.7),
    dial("PreampVol", "Gain",     0.6),
    toggle("Knob",    "Modern",   1),
};
// The treble cut is in the path while Modern is off, so switching it on brightens the sound. The
// constant kTrebleCut keeps no condition; only the copy passed here has one.
constexpr auto kChain = rectifierChain("Presence", kTrebleCut.unless("Modern", fromHalf));

constexpr ParamRow kNewControls[] = {
    dial("PreampVol", "Gain",   0.6),
    dial("Treble",    "Treble", 0.7),
    dial("Middle",    "Middle", 0.2),
    dial("Bass",      "Bass",   0.6),
    dial("Master",    "Master", 0.7).startingAt(0.63),
};
// Holds presence at 0.6, the default of the knob in kControls, and leaves the treble cut in for
// good, as this panel has neither control.
constexpr auto kNewChain = rectifierChain(0.6, kTrebleCut);

constexpr ParamRow kYskControls[] = {
    dial("Master",    "Master",   0.6).startingAt(0.545),
    dial("Presence",  "Presence", 0.7),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.3),
    dial("Treble",    "Treble",   0.7),
    dial("PreampVol", "Gain",     0.6),
    centred("Knob",   "Pre low",  0.4),
    centred("Knob",   "Pre high", 0.6),
};
// Repeats the eight rows of kYskControls, with Master at 0.5 and starting at 0.11, then adds
// switches named after the sections of kYskChain.
constexpr ParamRow kYskUlvo2Controls[] = {
    dial("Master",    "Master",   0.5).startingAt(0.11),
    dial("Presence",  "Presence", 0.7),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.3),
    dial("Treble",    "Treble",   0.7),
    dial("PreampVol", "Gain",     0.6),
    centred("Knob",   "Pre low",  0.4),
    centred("Knob",   "Pre high", 0.6),
    toggle("Knob",    "Preamp",   1),
    toggle("Knob",    "Tone",     1),
    toggle("Knob",    "Power",    1),
    spare(),
};
// Pre low and Pre high come after the gain knob but before the first tube, so up to 15 dB either
// way changes how much each range is distorted. The chain ends with a milder dip at 1000 Hz and
// has neither the lift at 90 Hz nor the treble cut of the other family.
constexpr Stage kYskChain[] = {
    section("Preamp", 38),
    kInputCut,
    kInputShelf,
    knob("Gain", &kPreamp),
    lowShelf(range("Pre low", -15, 15), 250, 4),
    highShelf(range("Pre high", -15, 15), 2500, 1.75),
    up(),
    antiAlias(),
    kFirst,
    dcBlock(20),
    onePoleLowPass(1595),
    kSecond,
    antiAlias(),
    down(),
    section("Tone", -14),
    knob("Presence", &kPresence),
    tone(Tonestack::Rect2, "Bass", "Middle", "Treble"),
    section("Power", -27),
    taper(0, "Master"),
    kSag,
    peak(-4.19, 1000, 0.6),
};

}  // namespace

constexpr AmpDesign ampRectifier =         {kControls, kChain, cabinet(12, 512), 1, -7.0};
constexpr AmpDesign ampRectifierNewCtrl =  {kNewControls, kNewChain, cabinet(12, 512), 1, -5.9};
// This design and the next run the same chain; only the next one's table has the section switches,
// and it has no cabinet.
constexpr AmpDesign ampRectifierYsk =      {kYskControls, kYskChain, cabinet(11, perRate(512)), 1, -5.8};
constexpr AmpDesign ampRectifierYskUlvo2 = {kYskUlvo2Controls, kYskChain, noCabinet(), 6};
