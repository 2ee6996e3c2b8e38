/*
 * Drives the input through filters and a single soft clipper, then mixes it with the clean input
 * twice. The first mix depends on the Voicing switch and belongs to the driven sound; the second
 * is the Blend control. Drive and Tone follow tables of points, and Voicing also changes the boost
 * and the shape of the clipping.
 */
#include "effects/drive/boutique/schedule.h"
#include "effects/drive/driveDesigns.h"

// A smooth overdrive beside its own clean input. The whole of it is upside down.
using namespace stage;
// clang-format off

namespace {

std::wstring plusMinus(float value) { return fromHalf(value) ? L"-" : L"+"; }

enum { Drive, Tone, Level, Blend, Voicing };
constexpr ParamRow kControls[] = {
    {"Drive",   0.35f},
    {"Tone",    0.5f},
    {"Level",   0.5f},
    {"Blend",   0.35f},
    ParamRow{"Voicing", 1.0f, Control::Switch, plusMinus}.withNames(),
};

// Holds the knob at 0.08 or more, which is a position of about 0.116. Drive at zero therefore
// still gives about 13.9 dB of InputDb, and the first column of the table serves just as an end
// for the interpolation.
float drivePosition(float knob) { return potPosition(std::max(knob, 0.08f)); }

enum { InputDb, BoostDb, LowDb, LowHz, LowSlope, HighDb, HighHz, HighSlope };
constexpr Schedule<8, 8> kDrive = {drivePosition,
     {0,     0.15,  0.25,  0.5,   0.65,  0.75,  0.9,  1}, {
     {0,     18,    22,    27.8,  30,    31,    32.8, 33.8},  // InputDb
     {0,     4,     6,     8,     10,    12,    12,   12},    // BoostDb
     {-24,   -44,   -44,   -44,   -44,   -44,   -44,  -44},   // LowDb
     {110,   50,    50,    50,    50,    50,    50,   50},    // LowHz
     {2,     2.3,   2.3,   2.3,   2.3,   2.3,   2.3,  2.3},   // LowSlope
     {0,     -1,    -2.5,  -7,    -9,    -10,   -10,  -11},   // HighDb
     {10000, 10000, 10000, 10000, 10000, 10000, 8000, 7700},  // HighHz
     {2,     2,     2,     2,     2,     2,     2.2,  2.2},   // HighSlope
}};

enum { TopDb, TopHz, PresenceDb, MiddleDb, MiddleHz };
constexpr Schedule<8, 5> kTone = {tapered,
     {0,    0.15, 0.25, 0.5,  0.65, 0.75, 0.9,  1}, {
     {-31,  -29,  -29,  -28,  -28,  -26,  -25,  -18},   // TopDb
     {4000, 4000, 4000, 4000, 4000, 4000, 4600, 6000},  // TopHz
     {2.5,  2.5,  2.5,  2.5,  3.5,  3.5,  5,    5},     // PresenceDb
     {-6,   -3,   -2,   -0.5, 0,    0,    0,    0},     // MiddleDb
     {1600, 900,  800,  600,  600,  600,  600,  600},   // MiddleHz
}};

bool boost(std::span<const float> values, StageNumbers& n) {
    // At "-" the gain stays 1. At "+" it follows Drive: a knob at 0.35 stands at position 0.38,
    // which gives about 7 dB, or a factor of 2.25.
    n = {fromHalf(values[Voicing]) ? 1.0f : scheduledGain<kDrive, BoostDb>(knobAt(values, Drive))};
    return true;
}
// The arguments change places because pick takes the value for a true test first, and fromHalf is
// true at "-".
constexpr Amount voiced(float plus, float minus) { return pick("Voicing", fromHalf, minus, plus); }
float wetGain(float knob) { return 1.0f - tapered(potPosition(knob)); }
float dryGain(float knob) { return earlyTaper(potPosition(knob)); }

// Level comes before the Blend mix, so it leaves the clean share alone. The inversion comes after
// that mix, so both shares turn over together; turning just one would make them partly cancel.
constexpr Stage kStages[] = {
    keepDry(),
    gain(map("Drive", scheduledGain<kDrive, InputDb>)),
    dcBlock(20),
    highPass(20, 0.7),
    lowShelf(follows<kDrive, LowDb>("Drive"), follows<kDrive, LowHz>("Drive"), follows<kDrive, LowSlope>("Drive")),
    highShelf(follows<kDrive, HighDb>("Drive"), follows<kDrive, HighHz>("Drive"), follows<kDrive, HighSlope>("Drive")),
    gain(1).by(boost),
    up(), antiAlias(), softKnee(10, -0.1, voiced(0, 0.2), voiced(0.15848932, 0.07943282)), antiAlias(), down(),
    highShelf(follows<kTone, TopDb>("Tone"), follows<kTone, TopHz>("Tone"), 2),
    highShelf(follows<kTone, PresenceDb>("Tone"), 1000, 1.5),
    peak(follows<kTone, MiddleDb>("Tone"), follows<kTone, MiddleHz>("Tone"), 0.35),
    dcBlock(20),
    peak(voiced(2, 0), 2000, 1),
    mix(voiced(0.25, 0.8832), voiced(0.5, 0.428)),
    gain(map("Level", splitLevel<45, 8>)),
    mix(map("Blend", wetGain), map("Blend", dryGain)),
    gain(-1),
};

}  // namespace

constexpr CircuitDesign FxJHSMoonShineV2 = {kControls, kStages};
