#pragma once

#include <cmath>
#include <numbers>

// From rectangular to polar coordinates and back, within 1e-6, and without branches, so that loops
// over many bins run in vector lanes.

/// The angle of re + i im, from -pi to pi.
inline float phaseOf(float re, float im) noexcept {
    constexpr float pi = std::numbers::pi_v<float>;
    const float x = std::abs(re);
    const float y = std::abs(im);
    const float larger = x > y ? x : y;
    const float smaller = x > y ? y : x;
    const float slope = smaller / (larger > 1e-30f ? larger : 1e-30f);
    const bool isSteep = slope > 0.41421356f;  // tan(pi / 8); beyond, count from pi / 4
    const float t = isSteep ? (slope - 1.0f) / (slope + 1.0f) : slope;
    const float z = t * t;
    float angle = (isSteep ? pi / 4 : 0.0f) + t +
                  t * z *
                      (((8.05374449538e-2f * z - 1.38776856032e-1f) * z + 1.99777106478e-1f) * z -
                       3.33329491539e-1f);
    angle = y > x ? pi / 2 - angle : angle;
    angle = re < 0.0f ? pi - angle : angle;
    return std::copysign(angle, im);
}

/// The sine and the cosine of one angle.
struct SinCos {
    float sin;
    float cos;
};

/// For any phase up to some billion turns.
inline SinCos sinCosOf(float phase) noexcept {
    constexpr float pi = std::numbers::pi_v<float>;
    constexpr double toInteger =
        6755399441055744.0;  // 1.5 * 2^52: its sum has no room for a fraction
    const double turns = (phase * (0.5 / std::numbers::pi) + toInteger) - toInteger;
    const auto wrapped = static_cast<float>(phase - turns * (2.0 * std::numbers::pi));
    const float size = std::abs(wrapped);
    const bool isBehind = size > pi / 2;
    const float x = isBehind ? pi - size : size;
    const float z = x * x;
    const float sine = x * (1 - z / 6 * (1 - z / 20 * (1 - z / 42 * (1 - z / 72 * (1 - z / 110)))));
    const float cosine =
        1 - z / 2 * (1 - z / 12 * (1 - z / 30 * (1 - z / 56 * (1 - z / 90 * (1 - z / 132)))));
    return {std::copysign(sine, wrapped), isBehind ? -cosine : cosine};
}
