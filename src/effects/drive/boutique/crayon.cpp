/*
 * Describes a pedal with one clipping stage, followed by three alternative filter voicings. Drive
 * and Tone each move several settings at once along tables of points, while two switches choose
 * the voicing. The stages run in the order of kStages, and the enums that number the controls and
 * table rows must keep the order of what they number.
 */
#include "effects/drive/boutique/schedule.h"
#include "effects/drive/driveDesigns.h"

// The channel of a mixing desk, driven too hard: its bias follows the playing slowly, so that it
// chokes and recovers.
using namespace stage;
// clang-format off

namespace {

std::wstring filterText(float value) { return fromHalf(value) ? L"ON" : L"OFF"; }
std::wstring voicingText(float value) { return fromHalf(value) ? L"750Hz" : L"200Hz"; }

enum { Drive, Tone, Level, Filter, Voicing };
constexpr ParamRow kControls[] = {
    {"Drive",   0.6f},
    {"Tone",    0.6f},
    {"Level",   0.5f},
    {"Filter",  0.0f, Control::Switch, filterText},
    ParamRow{"Voicing", 0.0f, Control::Switch, voicingText}.withNames(),
};

enum { InputDb, Feedback, Offset, ShelfDb };
constexpr Schedule<9, 4> kDrive = {potPosition,
     {0, 0.13,   0.25,   0.38,  0.5,  0.63,  0.75,  0.88, 1}, {
     {7, 10,     19,     22,    25,   32,    38,    46,   49},     // InputDb
     {0, -0.13,  -0.25,  -0.38, -0.5, -0.63, -0.75, -1,   -1.38},  // Feedback
     {0, -0.065, -0.125, -0.19, -0.1, 0,     0.405, 1,    2},      // Offset
     {1, 1,      1,      0.5,   0,    -1,    -2,    -4,   -6},     // ShelfDb
}};

enum { UpperHighDb, UpperHighHz, UpperPeakDb, HighDb, HighHz, LowDb, LowHz };
// Tone starts at 0.6, which potPosition turns into about 0.587; LowDb then lies about a third of
// the way from 6.5 to 3.3, near 5.4 dB. With Tone fully up, HighDb and LowDb are both 0.
constexpr Schedule<5, 7> kTone = {potPosition,
     {0,    0.25, 0.5,  0.75, 1}, {
     {-4,   -2.4, 0,    2.1,  3.2},   // UpperHighDb
     {2300, 2000, 1650, 1300, 1100},  // UpperHighHz
     {3.9,  2.75, 0,    -3.4, -5.9},  // UpperPeakDb
     {-8.7, -6.1, -3.8, -2.1, 0},     // HighDb
     {320,  360,  400,  350,  350},   // HighHz
     {12.5, 9.5,  6.5,  3.3,  0},     // LowDb
     {1050, 780,  600,  550,  550},   // LowHz
}};

constexpr Stage kUnfiltered[] = {
    highShelf(follows<kTone, HighDb>("Tone"), follows<kTone, HighHz>("Tone"), 2),
    lowShelf(follows<kTone, LowDb>("Tone"), follows<kTone, LowHz>("Tone"), 2),
};
constexpr Stage kLower[] = {
    row(kUnfiltered),
    highPass(115, 0.5),
    highShelf(4, 4000, 3),
    gain(0.7498942),
};
constexpr Stage kUpper[] = {
    highShelf(follows<kTone, UpperHighDb>("Tone"), follows<kTone, UpperHighHz>("Tone"), 3.2),
    peak(follows<kTone, UpperPeakDb>("Tone"), 280, 0.5),
    highShelf(5, 4000, 1.5),
    lowShelf(-5, 1000, 2),
    gain(0.5011872),
};
template <bool upper>
bool whileFiltered(std::span<const float> values, StageNumbers& n) {
    // Gives the path a level of 1 when Filter is on and Voicing matches the template argument, and
    // 0 otherwise.
    n = {fromHalf(values[Filter]) && fromHalf(values[Voicing]) == upper ? 1.0f : 0.0f};
    return true;
}
// Exactly one path has a level of 1: the first with Filter off, the second with Filter on and
// 200Hz, the third with Filter on and 750Hz.
constexpr Stage kVoicings[] = {
    path(pick("Filter", fromHalf, 0, 1), kUnfiltered),
    path(0, kLower).by(whileFiltered<false>),
    path(0, kUpper).by(whileFiltered<true>),
};

/// It steps up by 2 dB in the middle.
float outputGain(float knob) {
    // The upper half runs from 24 * (0.35 - 0.5) = -3.6 dB at the middle to 4.8 dB at the top.
    return knob < 0.5f ? tapered(1.4f * knob) : dbToGain(24.0f * (0.7f * knob - 0.5f));
}

// The input is kept before anything alters it, and a twentieth of it is mixed back in ahead of
// Level, so Level turns both together.
constexpr Stage kStages[] = {
    keepDry(),
    steepLevel(map("Drive", scheduledGain<kDrive, InputDb>)),
    dcBlock(20),
    highShelf(-16, 16000, 2.5),
    up(), antiAlias(),
    softKnee(3.981072, follows<kDrive, Feedback>("Drive"), follows<kDrive, Offset>("Drive"), 0.07079458,
             {.attackSeconds = 0.05, .releaseSeconds = 0.22}),
    antiAlias(), down(),
    onePoleHighPass(6.5),  // before the voicings, or switching them would thump with the offset
    paths(kVoicings),
    highShelf(follows<kDrive, ShelfDb>("Drive"), 1500, 2),
    mix(1, 0.05),
    gain(map("Level", outputGain)),
};

}  // namespace

constexpr CircuitDesign FxJHSCrayon = {kControls, kStages};
