/*
 * Describes four lead amplifiers, each a control table joined to a chain, a cabinet or none, and
 * closing numbers. The chains run from input filters through a gain knob and two tubes to
 * presence, tone, Master and sag, though the first chain puts sag ahead of the tone circuit. Some
 * gain knobs have a separate table for each sample rate. The two later chains share their tube and
 * sag stages, so a change to one of these constants is heard in three designs.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// Boutique and signature lead amplifiers.
using namespace stage;
// clang-format off

namespace {

// Three rows come straight from kJcm800Preamp, so edits there change this table and, through it,
// kBogner44100.
constexpr GainKnobTable kBogner32000 = {{
    {0, 0, 0.0056, 550, 4200},
    kJcm800Preamp[1],
    kJcm800Preamp[2],
    {0.127572, 0.129172, 0.4, 80, 1390},
    kJcm800Preamp[4],
}};
constexpr GainKnobTable kBogner22050 = {{
    {0.1,      0.1,      0.020313, 610, 3240},
    {0.200297, 0.312297, 0.960297, 100, 1980},
    {0.381108, 0.485108, 0.981108, 130, 1400},
    {0.498904, 0.578904, 0.986904, 170, 1190},
    {0.655517, 0.735517, 0.991517, 720, 1250},
}};
// Differs from the table for 32,000 Hz only in the third number of the first row, 0.014 for
// 0.0056. It must stay below that table, whose rows it copies.
constexpr GainKnobTable kBogner44100 = {{
    {0, 0, 0.014, 550, 4200},
    kBogner32000[1],
    kBogner32000[2],
    kBogner32000[3],
    kBogner32000[4],
}};
constexpr ParamRow kBognerControls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Treble",    "Treble",   0.7),
    dial("Middle",    "Middle",   0.3),
    dial("Bass",      "Bass",     0.6),
    dial("Presence",  "Presence", 0.5),
    dial("Master",    "Master",   0.7).startingAt(0.62),
    toggle("Knob",    "Low gain", 0),
};
// Low gain lowers both drives when on: the first from 17.78 to 5.01, about 11 dB, the second from
// 10 to 5.01, about 6 dB. Sag comes before Master here, so turning Master down doesn't ease it,
// unlike in the chains below.
constexpr Stage kBognerChain[] = {
    onePoleHighPass(157),
    peak(-6, 430, 0.36),
    knob("Gain", {&kBogner44100, &kBogner32000, &kBogner22050}),
    up(),
    antiAlias(),
    triode(pick("Low gain", fromHalf, 5.0118723, 17.782795), 0.123),
    dcBlock(40),
    lowPass(2500, 0.7),
    triode(pick("Low gain", fromHalf, 5.0118723, 10), 0.12),
    antiAlias(),
    down(),
    dcBlock(10),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.085, .threshold = 0.3548134, .ratio = 6.5}),
    knob("Presence", &kPresence),
    tone(Tonestack::JCM800, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    lowPass(7000, 0.7),
    highShelf(4.18, 1520, 2),
    peak(6.5, 90, 1),
};

// These are the rows of kEvh44100 with the first three numbers divided by 10, 10, 5, 2 and 1 from
// top to bottom: 0.43689 / 5 = 0.087378. The last two columns are the same, so change both tables
// together.
constexpr GainKnobTable kEvh32000 = {{
    {0,        0,         0.0008,     500, 2910},
    {0,        0,         0.006881,   500, 3220},
    {0,        0.029778,  0.087378,  2250, 5790},
    {0,        0.3936135, 0.2676135, 1300, 3720},
    {0.017293, 1.129293,  0.509293,   880, 2210},
}};
constexpr GainKnobTable kEvh44100 = {{
    {0,        0,        0.008,     500, 2910},
    {0,        0,        0.06881,   500, 3220},
    {0,        0.14889,  0.43689,  2250, 5790},
    {0,        0.787227, 0.535227, 1300, 3720},
    {0.017293, 1.129293, 0.509293,  880, 2210},
}};
// Wraps one table and sets its slides flag, which the plain pointer form used by kEvhChain leaves
// alone. Only the address is kept, so the table must have static storage.
constexpr KnobTables sliding(const GainKnobTable* table) {
    KnobTables tables = table;
    tables.slides = true;
    return tables;
}

constexpr Amount lead(float on, float off) { return pick("Lead", fromHalf, on, off); }
// Lead raises this drive about 3.5 times and the next one about 4.2 times, and also changes the
// second number of each tube.
constexpr Stage kFirst = triode(lead(43.651585, 12.589254), lead(0.17, 0.123));
constexpr Stage kSecond = triode(lead(53.088444, 12.589254), lead(0.15, 0.12));
constexpr Stage kSag = sag({.attackSeconds = 0.001, .releaseSeconds = 0.08, .threshold = 0.17988709, .ratio = 6.5});

constexpr ParamRow kEvhControls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.3),
    dial("Treble",    "Treble",   0.7),
    dial("Master",    "Master",   0.7).startingAt(0.65),
    dial("Presence",  "Presence", 0.64),
    toggle("Knob",    "Lead",     1),
};
// Lead acts only within the two tubes here. The filters around them stay the same in both
// positions.
constexpr Stage kEvhChain[] = {
    lowPass(1520, 0.7),
    lowShelf(-6, 320, 2),
    highPass(194, 0.7),
    knob("Gain", {&kEvh44100, &kEvh32000}),
    up(),
    antiAlias(),
    kFirst,
    dcBlock(20),
    lowPass(2308, 0.7),
    lowPass(2550, 0.7),
    kSecond,
    antiAlias(),
    down(),
    dcBlock(20),
    knob("Presence", &kPresence),
    tone(Tonestack::EVH3, "Bass", "Middle", "Treble"),
    taper(3, "Master"),
    kSag,
    lowShelf(3.5, 180, 3),
    peak(-4.67, 860, 0.67),
};

constexpr ParamRow kOrrelUlvo2Controls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.3),
    dial("Treble",    "Treble",   0.7),
    dial("Master",    "Master",   0.5).startingAt(0.065),
    dial("Presence",  "Presence", 0.64),
    toggle("Knob",    "Lead",     1),
    toggle("Knob",    "Preamp",   1),
    toggle("Knob",    "Tone",     1),
    toggle("Knob",    "Power",    1),
    spare(),
};
// Takes all of kEvhControls and moves only the start of Master, from 0.65 to 0.655.
constexpr auto kOrrelControls = startingAt(kEvhControls, "Master", 0.655);
// Here Lead changes the filters as well. On, the path is that of kEvhChain up to the second tube;
// off, the low-passes and the bass shelf drop out, the high-pass falls to 104 Hz and a treble cut
// goes between the tubes. Lead picks the tone circuit too: lead() takes floats, so the two circuit
// constants pass through it as numbers.
constexpr Stage kOrrelChain[] = {
    section("Preamp", 31),
    lowPass(1520, 0.7).when("Lead", fromHalf),
    lowShelf(-6, 320, 2).when("Lead", fromHalf),
    highPass(lead(194, 104), 0.7),
    knob("Gain", sliding(&kEvh44100)),
    up(),
    antiAlias(),
    kFirst,
    dcBlock(20),
    lowPass(2308, 0.7).when("Lead", fromHalf),
    lowPass(2550, 0.7).when("Lead", fromHalf),
    lowShelf(-8.5, 2200, 2).unless("Lead", fromHalf),
    kSecond,
    antiAlias(),
    down(),
    dcBlock(20),
    section("Tone", -15.5),
    knob("Presence", sliding(&kPresence)),
    tone(lead(Tonestack::EVH3, Tonestack::JCM800), "Bass", "Middle", "Treble"),
    section("Power", -31),
    taper(3, "Master"),
    kSag,
};

}  // namespace

constexpr AmpDesign ampBogner =        {kBognerControls, kBognerChain, cabinet(25, 513), 2, -3.6};
constexpr AmpDesign ampEVH =           {kEvhControls, kEvhChain, cabinet(32, 513), 3, -13.8};
constexpr AmpDesign ampEVHOrrel =      {kOrrelControls, kOrrelChain, cabinet(20, perRate(512)), 3, -18.3};
// Runs the same chain as the design above, but its table has rows for the three sections.
constexpr AmpDesign ampEvhOrrelUlvo2 = {kOrrelUlvo2Controls, kOrrelChain, noCabinet(), 24};
