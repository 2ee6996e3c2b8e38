#pragma once

#include <vector>

#include "effects/pitch/guitar/GuitarSpectrumAccumulator.h"

inline constexpr int kGuitarModels = 20;
inline constexpr int kPickups = 3;  // neck, middle, bridge

/// Five bands of tone, in dB: a peak at 1760 Hz, a high shelf at 4 kHz, peaks at 880 and 440 Hz,
/// and a low shelf at 220 Hz.
using GuitarTone = std::array<float, 5>;

/// One of the reference guitars, heard through one of its pickups.
struct GuitarModelRecord {
    static constexpr std::size_t kKnots = 55;

    const wchar_t* name;
    float gain;
    std::array<float, 2> gainDb;  // of tone sets A and B
    std::array<GuitarTone, 2> tone;
    std::array<float, kKnots> spectrumDb;  // at some bins; between them it is interpolated

    /// On the scale of an analysis.
    GuitarSpectrum spectrum() const;
};

const GuitarModelRecord& guitarModel(int model, int pickup);

/// A minimum-phase FIR for the current rate that turns a guitar with the spectrum `own` into one
/// with the spectrum `wanted`.
std::vector<float> designModelFilter(const GuitarSpectrum& own, const GuitarSpectrum& wanted);
