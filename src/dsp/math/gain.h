#pragma once

#include <algorithm>
#include <cmath>

/// Converts decibels to linear gain, bounded to ±200 dB: a damaged preset may ask for any number of
/// decibels.
inline float dbToGain(float db) noexcept {
    return std::pow(10.0f, std::clamp(db, -200.0f, 200.0f) / 20.0f);
}

/// Converts linear gain to decibels. Silence reads -200 dB.
inline float gainToDb(float gain) noexcept { return 20.0f * std::log10(std::max(gain, 1e-10f)); }
