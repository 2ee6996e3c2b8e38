#pragma once

#include <cmath>

/// The coefficient of a one-pole smoother whose time constant is `steps`: after so many, it has
/// gone 63 % of its way.
inline float shareOfStep(float steps) noexcept {
    return steps > 0.0f ? -std::expm1(-1.0f / steps) : 1.0f;
}
