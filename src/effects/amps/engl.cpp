/*
 * Builds five designs from two chains, both made by one function that fixes the order of the
 * stages and takes what differs as a Voice. One voice is all constants, the other lets the Lead
 * switch choose most of its values. Designs on the same chain differ in their controls, cabinet
 * and closing numbers. The chains carry the section names Preamp, Tone and Power, which only the
 * two tables without a cabinet have as switches, so a section has to work without its row too.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// German high gain.
using namespace stage;
// clang-format off

namespace {

constexpr GainKnobTable kEnglPreamp = {{
    {0,        0,         0.0003,    190, 2500},
    {0,        0.0023884, 0.0171884, 240, 5520},
    {0.0012,   0.0341604, 0.1649604, 280, 5040},
    {0,        0.3171385, 0.5495385, 300, 3780},
    {0.102759, 1,         0.918759,  360, 1210},
}};

// An Amount can be a constant or follow a control, so those fields may change with a switch. The
// tone circuit and the low boost are plain values, fixed for the whole chain.
struct Voice {
    Amount lowCutHz, firstHz, secondHz;  // a shelf before the tubes, two low-passes between them
    Amount firstDrive, secondDrive;
    Tonestack::Type tone;
    float lowBoostDb;
};
// The array's type is deduced from its elements, so each entry must be a Stage. Both tubes run
// between one up() and down(), with the DC block and the two low-passes in between, so the second
// tube gets a centred, darker signal. Master comes before sag and so sets how hard sag works.
constexpr auto englChain(const Voice& voice) {
    return std::array{
        section("Preamp", 29),
        lowShelf(-6.5, voice.lowCutHz, 4),
        knob("Gain", &kEnglPreamp),
        up(),
        antiAlias(),
        triode(voice.firstDrive, 0.123),
        dcBlock(40),
        lowPass(voice.firstHz, 0.7),
        lowPass(voice.secondHz, 0.7),
        triode(voice.secondDrive, 0.12),
        antiAlias(),
        down(),
        dcBlock(10),
        section("Tone", -18),
        knob("Presence", &kPresence),
        tone(voice.tone, "Bass", "Middle", "Treble"),
        section("Power", -22),
        taper(3, "Master"),
        sag({.attackSeconds = 0.005, .releaseSeconds = 0.075, .threshold = 0.14962357, .ratio = 6.5}),
        highShelf(-6, 4500, 4),
        lowShelf(voice.lowBoostDb, 150, 3),
    };
}

constexpr ParamRow kEnglControls[] = {
    dial("PreampVol", "Gain",     0.7),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.6),
    dial("Treble",    "Treble",   0.4),
    dial("Master",    "Master",   0.7).startingAt(0.67),
    dial("Presence",  "Presence", 0.6),
};
// A copy of the table above that differs only in where Master starts, 0.66 for 0.67. Other changes
// to kEnglControls carry over.
constexpr auto kOrrelControls = startingAt(kEnglControls, "Master", 0.66);
// The last three switches must keep their second names, which the sections of the chain look up;
// their first name is the same for all three.
constexpr ParamRow kOrrelUlvo2Controls[] = {
    dial("PreampVol", "Gain",     0.7),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.6),
    dial("Treble",    "Treble",   0.4),
    dial("Master",    "Master",   0.5).startingAt(0.13),
    dial("Presence",  "Presence", 0.6),
    toggle("Knob",    "Preamp",   1),
    toggle("Knob",    "Tone",     1),
    toggle("Knob",    "Power",    1),
    spare(),
};
constexpr auto kEnglChain = englChain({
    .lowCutHz = 250, .firstHz = 2308, .secondHz = 2550,
    .firstDrive = 31.622776, .secondDrive = 53.088444,
    .tone = Tonestack::Fire625, .lowBoostDb = 8.5,
});

constexpr ParamRow kBranntControls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.25),
    dial("Treble",    "Treble",   0.6),
    dial("Presence",  "Presence", 0.7),
    dial("Master",    "Master",   0.7).startingAt(0.65),
    toggle("Knob",    "Lead",     1),
};
constexpr ParamRow kBranntUlvo2Controls[] = {
    dial("PreampVol", "Gain",     0.6),
    dial("Bass",      "Bass",     0.6),
    dial("Middle",    "Middle",   0.25),
    dial("Treble",    "Treble",   0.6),
    dial("Presence",  "Presence", 0.7),
    dial("Master",    "Master",   0.5).startingAt(0.205),
    toggle("Knob",    "Lead",     1),
    toggle("Knob",    "Preamp",   1),
    toggle("Knob",    "Tone",     1),
    toggle("Knob",    "Power",    1),
    spare(),
};
// The test is aboveHalf, while the function of this name in evh.cpp uses fromHalf, so the two may
// differ at exactly 0.5.
constexpr Amount lead(float on, float off) { return pick("Lead", aboveHalf, on, off); }
// Lead doubles both drives: 39.81 / 19.95 and 53.09 / 26.61 are each about 2, or 6 dB, which makes
// 12 dB over the two tubes. It also moves the bass shelf up and darkens the signal between the
// tubes. With Lead off the two low-passes are those of kEnglChain.
constexpr auto kBranntChain = englChain({
    .lowCutHz = lead(350, 150),
    .firstHz = lead(1900, 2308), .secondHz = lead(1550, 2550),
    .firstDrive = lead(39.81072, 19.952623), .secondDrive = lead(53.088444, 26.60725),
    .tone = Tonestack::JCM800, .lowBoostDb = 2.5,
});

}  // namespace

constexpr AmpDesign ampENGL =            {kEnglControls, kEnglChain, cabinet(32, 512), 1.5, -7.3};
constexpr AmpDesign ampENGLOrrel =       {kOrrelControls, kEnglChain, cabinet(20, perRate(512)), 1.5, -9.4};
constexpr AmpDesign ampENGLOrrelUlvo2 =  {kOrrelUlvo2Controls, kEnglChain, noCabinet(), 14};
constexpr AmpDesign ampENGLBrannt =      {kBranntControls, kBranntChain, cabinet(12, perRate(512)), 1.5, -6.3};
constexpr AmpDesign ampENGLBranntUlvo2 = {kBranntUlvo2Controls, kBranntChain, noCabinet(), 6};
