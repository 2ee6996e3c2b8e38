/*
 * Describes four amplifiers as compile-time data: each design joins a table of controls, an
 * ordered chain of stages, a cabinet and two closing numbers. Stages find a control by the second
 * string of its row, so a chain and its table must agree on those names. In each chain the tone
 * circuit comes before the power tubes, which sit between up() and down(), and sag follows them.
 * Only the first design needs a function of its own, to work out its tone settings from the
 * control values.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

// Small American amplifiers, whose power tubes make the sound.
using namespace stage;
// clang-format off

namespace {

// Each channel has its volume within the tone circuit. Between the channels nothing moves.
bool deluxe57Tone(std::span<const float> values, StageNumbers& numbers) {
    // The indexes follow the rows of kDeluxe57Controls, so moving a row there means changing them
    // here. Values of {1, 0.65, 0.5, 0.8} take the volume from index 3 and give 0.5, 0.8, 0.65 and
    // true. A channel of 0.4 still fills in the numbers, from Volume 1, but returns false.
    const float channel = values[0];
    const float volume = channel == 1.0f ? values[3] : values[2];
    numbers = {Tonestack::Dlx57, 0.5f, volume, values[1]};
    return channel == 0.0f || channel == 1.0f;
}
constexpr ParamRow kDeluxe57Controls[] = {
    toggle("Channel", "Channel 2", 0),
    dial("Treble",    "Tone",      0.65),
    dial("Middle",    "Volume 1",  0.5).startingAt(0.3),
    dial("Knob",      "Volume 2",  0.5),
};
// The tone stage names only Volume 1; deluxe57Tone swaps in Volume 2 for the other channel. That
// channel also gets half the level and a low-pass before the tube.
constexpr Stage kDeluxe57Chain[] = {
    lowShelf(-7.38, 130, 4),
    tone(Tonestack::Dlx57, 0.5, "Volume 1", "Tone").by(deluxe57Tone),
    gain(0.5).when("Channel 2", exactlyOne),
    lowPass(3500, 0.7).when("Channel 2", exactlyOne),
    up(),
    antiAlias(),
    triode(1.5488166, 0.17808),
    dcPole(0.997),
    powerTube(5.432503, 0.452),
    antiAlias(),
    down(),
    dcPole(0.997),
    sag({.attackSeconds = 0.001, .releaseSeconds = 0.151, .threshold = 0.31622776, .ratio = 4.5}),
    lowShelf(-3.33, 198, 0.7),
    peak(-3.1, 409, 0.52),
    highShelf(4.67, 3000, 2),
};

// Only the last row is this amplifier's own. A change to the first four rows of kTwinPreamp
// reaches this table too.
constexpr GainKnobTable kDeluxe65Preamp = {{
    kTwinPreamp[0],
    kTwinPreamp[1],
    kTwinPreamp[2],
    kTwinPreamp[3],
    {0.4887274, 0.5587274, 0.5587274, 110, 3000},
}};
constexpr ParamRow kDeluxe65Controls[] = {
    dial("PreampVol", "Volume", 0.6).startingAt(0.51),
    dial("Treble",    "Treble", 0.7),
    dial("Bass",      "Bass",   0.4),
    toggle("Knob",    "Bright", 0),
};
// One of the two shelves is in the path at either setting of Bright, so the switch swings the
// treble by 7 dB around a middle that neither setting gives. Volume acts twice, in the preamp and
// in the middle slot of the tone circuit.
constexpr Stage kDeluxe65Chain[] = {
    dcBlock(20),
    highShelf(3.5, 3184, 2).when("Bright"),
    highShelf(-3.5, 3184, 2).unless("Bright"),
    knob("Volume", &kDeluxe65Preamp),
    tone(Tonestack::Dlx65, "Bass", "Volume", "Treble"),
    up(),
    antiAlias(),
    pushPull(158.48932, 0.205),
    antiAlias(),
    down(),
    dcBlock(20),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.02, .threshold = 0.24266101, .ratio = 4.5}),
    highPass(65.8, 0.7),
};

constexpr GainKnobTable kBassmanPreamp = {{
    {0.0005,      0.002,       0.002,        500, 3020},
    {0.0159621,   0.011566995, 0.087386966,  990, 4400},
    {0.089039214, 0.071081854, 0.5379732,   1750, 6200},
    {0.2611755,   0.24920394,  0.668209,     840, 5360},
    {0.999,       0.999,       0.999,        100, 3010},
}};
constexpr ParamRow kBassmanControls[] = {
    toggle("Knob",    "Bright",   1),
    dial("Presence",  "Presence", 0.4),
    dial("Middle",    "Middle",   0.8),
    dial("Bass",      "Bass",     0.6),
    dial("Treble",    "Treble",   0.6),
    dial("PreampVol", "Volume",   0.7).startingAt(0.51),
};
// Bright works by absence: the low-pass at 2084 Hz belongs to the off position, and switching on
// takes it out.
constexpr Stage kBassmanChain[] = {
    dcBlock(20),
    knob("Volume", &kBassmanPreamp),
    onePoleLowPass(2084).when("Bright", wholeZero),
    tone(Tonestack::Bassman59, "Bass", "Middle", "Treble"),
    knob("Presence", &kBassPresence),
    up(),
    antiAlias(),
    pushPull(177.82794, 0.479, 0.5),
    antiAlias(),
    down(),
    dcBlock(20),
    sag({.attackSeconds = 0.001, .releaseSeconds = 0.133, .threshold = 0.4466836, .ratio = 4}),
    peak(5.5, 100, 0.96),
    peak(-4.67, 202, 2.03),
    highShelf(4.18, 2700, 2),
};

// In the other four rows the fourth number is below the fifth; the third row has 180 before 90, so
// don't sort them.
constexpr GainKnobTable kDrzPreamp = {{
    {0.001,  0,   0.04, 160,  580},
    {0.007,  0,   0.2,  160,  580},
    {0.0588, 0.4, 0.4,  180,   90},  // crossed on purpose
    {0.3605, 0.7, 0.7,   90, 1600},
    {1,      1,   1,     35, 2180},
}};
constexpr ParamRow kDrzControls[] = {
    dial("Treble",    "Treble", 0.7),
    dial("Bass",      "Bass",   0.6),
    dial("PreampVol", "Volume", 0.5).startingAt(0.29),
};
// There is no Middle knob, so the middle slot of the tone circuit is held at 0.5.
constexpr Stage kDrzChain[] = {
    knob("Volume", &kDrzPreamp),
    tone(Tonestack::Route66, "Bass", 0.5, "Treble"),
    up(),
    antiAlias(),
    pushPull(44.668358, 0.205),
    antiAlias(),
    down(),
    dcBlock(10),
    sag({.attackSeconds = 0.005, .releaseSeconds = 0.2, .threshold = 0.23713738, .ratio = 5.5}),
    highShelf(6.5, 2000, 2.7),
    peak(-2.95, 470, 0.67),
    peak(8, 100, 1),
};

}  // namespace

constexpr AmpDesign ampDeluxe57 =     {kDeluxe57Controls, kDeluxe57Chain, cabinet(27, 512), 0.707, -5.2};
constexpr AmpDesign ampDeluxe65 =     {kDeluxe65Controls, kDeluxe65Chain, cabinet(33, 512), 0.25, -5.6};
// Length and level are given per rate. The two lengths last nearly the same time: 250 samples at
// 32,000 Hz take 7.81 ms, 347 at 44,100 Hz take 7.87 ms.
constexpr AmpDesign ampBassman =       {kBassmanControls, kBassmanChain,
                                        cabinet(19, at32000(250, 347)), at32000(0.2, 0.1), -5.0};
constexpr AmpDesign ampDrZ =          {kDrzControls, kDrzChain, cabinet(18, 512), 0.3, -6.7};
