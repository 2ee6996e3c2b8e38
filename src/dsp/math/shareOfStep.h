#pragma once

#include <cmath>

/// How far a value goes in one step that has gone 63 % of its way after `steps`.
inline float shareOfStep(float steps) noexcept {
    return steps > 0.0f ? -std::expm1(-1.0f / steps) : 1.0f;
}
