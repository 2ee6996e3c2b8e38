#pragma once

#include <array>
#include <cmath>

/// Where a level meter stands, 0 to 1: it gives the upper 20 dB half of its length.
inline float dbToMeterPosition(float db) noexcept {
    constexpr std::array<unsigned char, 33> k128ths = {
        0,  1,  3,  5,  7,  10, 12, 14, 16, 19, 21, 24, 27,  29,  32,  35, 39,
        42, 45, 49, 53, 57, 61, 66, 71, 76, 82, 88, 94, 101, 109, 118, 128};
    const float part = (db + 60.0f) / 60.0f;
    if (!(part > 0.0f)) return 0.0f;
    if (part >= 1.0f) return 1.0f;
    return k128ths[static_cast<std::size_t>(part * 33.0f)] / 128.0f;
}
