/*
 * Converts decibels to linear gain and back: 20 dB is a factor of 10.
 */
#pragma once

#include <algorithm>
#include <cmath>

inline float dbToGain(float db) noexcept { return std::pow(10.0f, db / 20.0f); }

/// Silence reads -200 dB.
inline float gainToDb(float gain) noexcept { return 20.0f * std::log10(std::max(gain, 1e-10f)); }
