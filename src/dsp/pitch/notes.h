#pragma once

#include <algorithm>
#include <cmath>

/// The notes that the pitch effects tell apart: five octaves of equal temperament, counted from
/// the B of a seven-string guitar (61.7 Hz).
namespace notes {

inline constexpr int kHighest = 60;
inline constexpr int kConcertA = 34;

inline float frequencyOf(int note) noexcept {
    return 440.0f * std::exp2(static_cast<float>(note - kConcertA) / 12.0f);
}
/// With its fraction, and also beyond the five octaves. `hz` is above 0.
inline float positionOf(float hz) noexcept { return kConcertA + 12.0f * std::log2(hz / 440.0f); }

inline int nearestTo(float hz) noexcept {
    return static_cast<int>(std::lround(std::clamp<float>(positionOf(hz), 0.0f, kHighest)));
}
/// 0 is C, 11 is B.
constexpr int pitchClassOf(int note) noexcept { return (note + 11) % 12; }

}  // namespace notes
