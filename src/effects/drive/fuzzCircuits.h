/*
 * Holds five fuzz circuits as constant chains, which fxFuzzModeler.cpp sets side by side and
 * chooses between by type. They have no level stage on a knob; the modeler's own chain adds that
 * behind them. kSilicon and kGermanium share the row kSaturator as their second clipper.
 */
#pragma once

#include "effects/drive/driveParts.h"

// The circuits of the fuzz modeler. Each follows a knob "Amount".
// clang-format off
namespace fuzzCircuit {

using namespace stage;

// Gives half its limit at an input of 1, where kSharp gives half at 0.1. Both near 1 without
// reaching it.
inline constexpr DiodeShape kGentle = {0, 1, 0, 1, 1, 0};    // x / (1 + |x|)
inline constexpr DiodeShape kSharp =  {0, 1, 0, 0.1, 1, 0};  // x / (0.1 + |x|)

inline float vintageDrive(float knob) { return dbToGain(14.0f * earlyTaper(knob)); }
inline float vintageOffset(float knob) { return 0.15f * tapered(knob) + 0.1f; }
inline constexpr Stage kVintage[] = {
    gain(map("Amount", sweep<12, 26>)),
    lowShelf(-20, 55, 2.15),
    onePoleLowPass(3000),
    dcBlock(20),
    up(), antiAlias(),
    biasShift(map("Amount", vintageDrive), 1.5, map("Amount", vintageOffset)), diodes(1, 1, &kSharp),
    antiAlias(), down(),
    dcBlock(20),
    diodes(map("Amount", sweep<6, 12>), 0.8, &kGentle),
    lowShelf(-30, 115, 2),
    gain(0.9),
};

// The taper bends the decibels, not the gain: a taper of 0.5 gives 40 + 34 * 0.5 = 57 dB.
inline float muffinGain(float knob) { return sweep<40, 74>(tapered(knob)); }
inline constexpr Stage kMuffin[] = {
    dcBlock(20),
    highPass(150, 0.7, -12),
    onePoleLowPass(1200),
    gain(map("Amount", muffinGain)),
    up(), antiAlias(), offset(0.05), diodes(1, 0.5, &kGentle), highShelf(-3, 500, 4), antiAlias(), down(),
    peak(-6, 1000, 1),
    dcBlock(20),
};

inline float transistorDrive(float knob) { return dbToGain(15.0f * tapered(knob)); }
// The high pass comes first, to take out the constant part left by the shifted clipper before the
// signal is bent again.
inline constexpr Stage kSaturator[] = {
    onePoleHighPass(31),
    diodes(map("Amount", saturation), 0.7, &kSharp),
};
inline constexpr Stage kSilicon[] = {
    onePoleHighPass(20),
    onePoleLowPass(map("Amount", fuzzHighCut<5000>)),
    up(), antiAlias(), shiftedClipper(map("Amount", transistorDrive), 1, -0.1), antiAlias(), down(),
    row(kSaturator),
    peak(5, 3500, 0.7),
};
inline constexpr Stage kGermanium[] = {
    onePoleHighPass(20),
    onePoleLowPass(map("Amount", fuzzHighCut<3000>)),
    up(), antiAlias(), shiftedClipper(map("Amount", transistorDrive)), antiAlias(), down(),
    row(kSaturator),
};

// At Amount 0 both peaks and the high shelf stand at 0 dB, so only the low shelf colours the
// input.
inline constexpr Stage kBlackbox[] = {
    lowShelf(-24, 300, 1.5),
    peak(range("Amount", 0, 20), range("Amount", 2500, 600), range("Amount", 0.1, 0.3)),
    highShelf(range("Amount", 0, -18), 9000, 2),
    peak(range("Amount", 0, 12), range("Amount", 160, 100), range("Amount", 0.2, 0.48)),
    gain(map("Amount", sweep<30, 50>)),
    up(), antiAlias(), diodes(1, 0.6, &kGentle), limit(0.5), antiAlias(), down(),
    onePoleHighPass(30),
    gain(0.6309574),
};

}  // namespace fuzzCircuit
// clang-format on
