#pragma once

#include <algorithm>

/// From 0 to 1 as `along` goes from 0 to 1, without a corner at either end: the shape of a fade
/// that doesn't tick.
constexpr float smoothStep(float along) noexcept {
    const float x = std::clamp(along, 0.0f, 1.0f);
    return x * x * (3.0f - 2.0f * x);
}
