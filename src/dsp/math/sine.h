#pragma once

#include <cstdint>

/// A fast approximation of sin(2 pi turns), to within 1e-7, several times faster than std::sin, and
/// fit for vectors. For up to a million turns either way.
constexpr float sineOfTurns(float turns) noexcept {
    const float shifted = turns + (turns < 0.0f ? -0.5f : 0.5f);
    const float rest = turns - static_cast<float>(static_cast<int32_t>(shifted));  // -0.5 to 0.5
    // The outer quarters mirror the inner ones.
    const float inner = rest > 0.25f ? 0.5f - rest : rest < -0.25f ? -0.5f - rest : rest;
    const float x = 6.28318531f * inner;
    const float s = x * x;
    return x *
           (1.0f + s * (-1.66666667e-1f +
                        s * (8.33333333e-3f +
                             s * (-1.98412698e-4f + s * (2.75573192e-6f + s * -2.50521084e-8f)))));
}

constexpr float cosineOfTurns(float turns) noexcept { return sineOfTurns(turns + 0.25f); }
