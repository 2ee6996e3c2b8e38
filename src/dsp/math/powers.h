#pragma once

#include <bit>
#include <cstdint>

// Fast approximations of log2 and exp2, several times faster than those of <cmath>, and fit for
// vectors.

/// The decibels of a gain are so many times its logarithm.
inline constexpr float kDbPerOctave = 6.0205999f;

/// To within 1e-6, for any normal number above 0.
constexpr float fastLog2(float x) noexcept {
    // The mantissa runs from 0.707 to 1.414 around 1, where the series is short.
    constexpr int32_t kRootOfHalf = 0x3f3504f3;
    const auto bits = std::bit_cast<int32_t>(x) - kRootOfHalf;
    const int32_t exponent = bits >> 23;
    const float m = std::bit_cast<float>((bits & 0x007fffff) + kRootOfHalf);
    const float t = (m - 1.0f) / (m + 1.0f);
    const float t2 = t * t;
    return static_cast<float>(exponent) +
           t * (2.88539008f + t2 * (0.961796694f + t2 * (0.577078016f + t2 * 0.412198583f)));
}

/// To within 3e-7 of the result, for x from -126 to 126.
constexpr float fastExp2(float x) noexcept {
    const auto whole = static_cast<int32_t>(x + 126.5f) - 126;
    const float f = 0.693147181f * (x - static_cast<float>(whole));
    const float power =
        1.0f +
        f * (1.0f +
             f * (0.5f + f * (0.166666667f +
                              f * (0.0416666667f + f * (8.33333333e-3f + f * 1.38888889e-3f)))));
    return power * std::bit_cast<float>((whole + 127) << 23);
}
