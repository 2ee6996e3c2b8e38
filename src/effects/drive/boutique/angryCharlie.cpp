#include "effects/drive/boutique/schedule.h"
#include "effects/drive/driveDesigns.h"

// A distortion whose gain is one very wide peak, with three bands that act on each other as those
// of a tone stack do.
using namespace stage;
// clang-format off

namespace {

enum { Drive, Bass, Middle, Treble };
constexpr ParamRow kControls[] = {
    {"Drive",  0.4f},
    {"Bass",   0.5f, Control::CentredKnob},
    {"Middle", 0.6f, Control::CentredKnob},
    {"Treble", 0.6f, Control::CentredKnob},
    {"Level",  0.5f},
};

/// Slow at both ends, steep around the middle.
float drivePosition(float knob) {
    const float pot = potPosition(knob);
    return pot <= 0.53f ? 0.53f * tapered(pot / 0.53f) : 0.53f + 0.47f * earlyTaper((pot - 0.53f) / 0.47f);
}

enum { PeakDb, PeakHz, PeakQ, HighDb, LowDb };
constexpr Schedule<8, 5> kDrive = {drivePosition,
     {0,    0.15, 0.25, 0.5,   0.65, 0.75, 0.9,  1}, {
     {0,    21,   26,   35,    40,   43,   49.5, 56},    // PeakDb
     {1000, 1000, 1000, 1000,  1050, 1050, 1080, 1100},  // PeakHz
     {0.14, 0.14, 0.10, 0.065, 0.05, 0.04, 0.03, 0.02},  // PeakQ
     {-18,  1,    1,    1,     1,    1,    1,    1},     // HighDb
     {0,    -0.5, -1,   -2,    -3,   -4,   -6,   -13},   // LowDb
}};

/// The three potentiometers, and the gain, frequency and shape that they give each band. In the
/// formulas `e` runs from 0 to 1 over one stretch of a potentiometer.
struct Pots {
    float bass, middle, treble;

    StageNumbers bassPeak() const {
        const float middleOff = 2 * std::abs(middle - 0.5f);
        if (bass <= 0.25f) {
            const float e = 4 * bass, pull = middleOff * (1 - e);
            if (middle <= 0.5f) return {6.5f * e - 13 + 2 * pull, 10 * e + 30, 0.3f - 0.15f * pull};
            return {6.5f * e - 13 + 8 * pull, 10 * e + 30 - 20 * pull, 0.3f - 0.1f * pull};
        }
        if (const float e = 4 * bass - 1; bass <= 0.5f) return {6 * e - 6.5f, 30, 0.3f + 0.03f * e};
        if (const float e = 4 * bass - 2; bass <= 0.75f) return {7 * e - 0.5f, 20 * e + 30, 0.33f + 0.05f * e};
        const float e = 4 * bass - 3;
        return {4.5f * e + 6.5f - loadDb(), 50 - 10 * e, 0.38f - 0.18f * e * middleOff};
    }
    StageNumbers middlePeak() const {
        if (const float e = 4 * middle; middle <= 0.25f) {
            return {5.5f * e - 13 + 3.5f * (1 - e) * std::max(0.0f, 1 - 4 * bass),
                    620 + 200 * (1 - e) * std::max(0.0f, 1 - 4 * treble), 0.3f - 0.035f * e};
        }
        if (const float e = 4 * middle - 1; middle <= 0.5f) return {7.5f * e - 7.5f, 620, 0.265f - 0.035f * e};
        if (middle <= 0.75f) return {26 * (middle - 0.25f) - 5.5f, 620, 0.23f};
        const float e = 4 * middle - 3;
        return {2.5f * e + 7.5f - 6 * e * std::max(0.0f, treble - 0.5f) - loadDb(), 80 * e + 620, 0.23f + 0.07f * e};
    }
    StageNumbers trebleShelf() const {
        constexpr std::array<float, 7> kPoints = {0, 0.17, 0.25, 0.5, 0.75, 0.84, 1};
        const float topDb = 10 - 4 * std::abs(middle - 0.5f);
        return {between(kPoints, {-10,  -9,   -5,   0,    3,    8,    topDb}, treble),
                between(kPoints, {4000, 3300, 1500, 1500, 1500, 2800, 3200}, treble), 2};
    }
    /// What bass and middle take from each other when both are far up.
    float loadDb() const {
        return bass > 0.75f && middle > 0.75f && treble < 0.75f ? 2 * (bass + middle - 1.5f) : 0.0f;
    }
};

template <StageNumbers (Pots::*band)() const>
bool equalised(std::span<const float> values, StageNumbers& n) {
    const auto pot = [values](int control) { return potPosition(knobAt(values, control)); };
    n = (Pots{pot(Bass), pot(Middle), pot(Treble)}.*band)();
    return true;
}

constexpr Stage kStages[] = {
    highPass(20, 0.7),
    peak(follows<kDrive, PeakDb>("Drive"), follows<kDrive, PeakHz>("Drive"), follows<kDrive, PeakQ>("Drive")),
    highShelf(follows<kDrive, HighDb>("Drive"), 4000, 1.7),
    lowShelf(follows<kDrive, LowDb>("Drive"), 70, 3.5),
    peak(2, 4200, 1),
    up(), antiAlias(), softKnee(11.220184, 0, 0, 0.07943282), highShelf(-28, 10000, 1.8), antiAlias(), down(),
    highShelf(-2, 2500, 2.3),
    dcBlock(20),
    peak({}, {}, {}).by(equalised<&Pots::bassPeak>),
    peak({}, {}, {}).by(equalised<&Pots::middlePeak>),
    highShelf({}, {}, {}).by(equalised<&Pots::trebleShelf>),
    gain(map("Level", splitLevel<50, 9>)),
};

}  // namespace

constexpr CircuitDesign FxJHSAngryCharlieV3 = {kControls, kStages};
