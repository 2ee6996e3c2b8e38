/*
 * Finds the strongest part of a spectrum that lies off a note's harmonics. The end of the sound is
 * windowed and transformed, each bin goes to the nearest harmonic or to the rest, and the two
 * highest powers give the ratio in dB.
 */
#include "measure/falseTones.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "dsp/fft/RealFft.h"
#include "measure/tone.h"

namespace {

constexpr int kLog2Size = 15;
constexpr double kLowestHz = 20.0;
// At 44.1 kHz a bin is about 1.35 Hz wide, so this covers 7 bins, more than the 4 over which the
// window spreads a harmonic.
constexpr double kNearHz = 10.0;

/// Of every frequency.
std::vector<double> powersOf(std::span<const float> sound) {
    FftWorkArea area(kLog2Size);
    std::vector<double> bins(static_cast<std::size_t>(area.size));
    for (std::size_t i = 0; i < bins.size(); ++i) {
        const double angle = 2.0 * std::numbers::pi * static_cast<double>(i) / area.size;
        bins[i] = sound[i] * blackmanHarris(angle);
    }
    RealFft::transform(area, 1, bins.data());
    std::vector<double> powers(bins.size() / 2);
    for (std::size_t k = 1; k < powers.size(); ++k) {
        powers[k] = bins[2 * k] * bins[2 * k] + bins[2 * k + 1] * bins[2 * k + 1];
    }
    return powers;
}

}  // namespace

FalseTone loudestFalseTone(std::span<const float> sound, double noteHz, double rateHz) {
    const std::vector<double> powers = powersOf(sound.last(1 << kLog2Size));
    // Starting above zero keeps the logarithm finite: silence gives 0 dB at 0 Hz.
    double wanted = 1e-30, unwanted = 1e-30, foundHz = 0.0;
    for (std::size_t k = 1; k < powers.size(); ++k) {
        const double hz = static_cast<double>(k) * rateHz / (1 << kLog2Size);
        if (hz < kLowestHz) continue;
        // With a note of 110 Hz, 40 Hz would round to harmonic 0; it is measured against 110
        // instead.
        const double harmonic = std::max(1.0, std::round(hz / noteHz));
        if (std::abs(hz - harmonic * noteHz) <= kNearHz) {
            wanted = std::max(wanted, powers[k]);
        } else if (powers[k] > unwanted) {
            unwanted = powers[k];
            foundHz = hz;
        }
    }
    return {10.0 * std::log10(unwanted / wanted), foundHz};
}
