/*
 * Describes an amplifier-like pedal as a chain of two soft clippers with filters before, between
 * and after them. Drive moves the level into each clipper, the level after the second and several
 * shelves, while Tone moves the filters behind the clippers and small gains at both ends. The Gain
 * switch sets the level ahead of the first clipper.
 */
#include "effects/drive/boutique/schedule.h"
#include "effects/drive/driveDesigns.h"

// A small amplifier in a box: two clipping stages, of which the second joins in as Drive rises.
using namespace stage;
// clang-format off

namespace {

constexpr ParamRow kControls[] = {
    {"Drive", 0.5f},
    {"Tone",  0.6f},
    {"Level", 0.35f},
    ParamRow{"Gain",  0.0f, Control::Switch, lowHigh}.withNames(),
};

enum { DriveDb, EdgeDb, EdgeHz, TopDb, TopHz, OutputDb, OutputShelfDb };
// Between the first two points DriveDb rises from -92 to 0 dB, so the bottom of the knob works as
// a fade-in: at position 0.075 it is -46 dB. As Drive rises, OutputDb falls from -7 to -14 dB,
// which offsets part of the added loudness.
constexpr Schedule<9, 7> kDrive = {potPosition,
     {0,     0.15,  0.25,  0.35,  0.5,   0.65,  0.75,  0.85,  1}, {
     {-92,   0,     4.5,   7.5,   10.5,  13,    14.2,  15.5,  16.8},   // DriveDb
     {11,    11,    8.5,   6.5,   4.3,   2.1,   1,     0,     -0.2},   // EdgeDb
     {1600,  1600,  1500,  1500,  1500,  1500,  1500,  1500,  1500},   // EdgeHz
     {-4,    -4,    -5.5,  -5.5,  -6.5,  -7,    -7,    -6.8,  -7.5},   // TopDb
     {12000, 12000, 12000, 11000, 11000, 11000, 11000, 10200, 10000},  // TopHz
     {-7,    -8.8,  -10,   -11.2, -13,   -13.3, -13.5, -13.7, -14},    // OutputDb
     {-23.5, -23.5, -23.5, -23.5, -23.5, -27.4, -30,   -32.6, -36.5},  // OutputShelfDb
}};

/// From 0 to 1 over the upper half of Drive, fast at first.
float push(float knob) { return KnobTaper::gainAt(4, std::max(0.0f, 2.0f * potPosition(knob) - 1.0f)); }
// Gives -9 dB with Drive at zero and -3 dB in the middle, where push is still 0. Fully up it
// reaches 12 * 1.5 - 9 = 9 dB.
float secondGain(float knob) { return dbToGain(12.0f * (std::min(potPosition(knob), 0.5f) + push(knob)) - 9.0f); }
// Stays at 0 dB up to the middle of Drive, then falls to -5 dB as the second clipper is pushed
// harder.
float secondShelfDb(float knob) { return -5.0f * push(knob); }

enum { TrebleDb, ToneInputDb, ToneOutputDb };
// All three rows are 0 at the middle, so Tone is neutral there as far as this table goes. Above
// it, more level goes into the clippers and the same amount or more is taken off at the end.
constexpr Schedule<7, 3> kTone = {potPosition,
     {0,  0.25, 0.38, 0.5, 0.63, 0.75, 1}, {
     {-8, -3,   -1.5, 0,   4,    5,    6},   // TrebleDb
     {0,  0,    0,    0,   0.78, 1.5,  3},   // ToneInputDb
     {2,  1.5,  1,    0,   -1.5, -2,   -3},  // ToneOutputDb
}};

enum { BodyDb, BodyHz };
constexpr Schedule<8, 2> kBody = {potPosition,
     {0,     0.25, 0.35, 0.5, 0.65,  0.75, 0.85, 1}, {
     {-4.75, -3.5, -2.2, -1,  -0.35, 0,    0.27, 0.57},  // BodyDb
     {290,   240,  190,  140, 140,   95,   95,   95},    // BodyHz
}};

// Each clipper has its own up() and down(), so the high pass between them works at the normal rate
// and takes out the offset of the first before the second bends the sound.
constexpr Stage kStages[] = {
    steepLevel(map("Drive", scheduledGain<kDrive, DriveDb>)),
    gain(pick("Gain", aboveHalf, -21.134890, -10)),  // 26.5 or 20 dB, and upside down
    gain(map("Tone", scheduledGain<kTone, ToneInputDb>)),
    highPass(24, 0.7),
    lowShelf(-20, 55, 2.3),
    highShelf(follows<kDrive, EdgeDb>("Drive"), follows<kDrive, EdgeHz>("Drive"), 2.3),
    highShelf(follows<kDrive, TopDb>("Drive"), follows<kDrive, TopHz>("Drive"), 2.3),
    up(), antiAlias(), softKnee(1, 0.5), antiAlias(), down(),
    onePoleHighPass(19),
    up(), antiAlias(),
    softKnee(map("Drive", secondGain), 0.2, 0, map("Drive", scheduledGain<kDrive, OutputDb>)),
    highShelf(map("Drive", secondShelfDb), 10000, 3.5),
    antiAlias(), down(),
    highShelf(follows<kBody, BodyDb>("Tone"), follows<kBody, BodyHz>("Tone"), 2),
    highShelf(follows<kTone, TrebleDb>("Tone"), 2000, 4),
    onePoleHighPass(60),
    highShelf(follows<kDrive, OutputShelfDb>("Drive"), 10000, 2),
    peak(3, 120, 2),
    peak(-4, 80, 4),
    highShelf(2, 5000, 4),
    highShelf(-2, 10000, 4),
    dcBlock(20),
    gain(map("Tone", scheduledGain<kTone, ToneOutputDb>)),
    gain(map("Level", splitLevel<50, 12>)),
};

}  // namespace

constexpr CircuitDesign FxJHSSuperBoltV2 = {kControls, kStages};
