#pragma once

#include <algorithm>

/// The level of an output slider at `position`, 0 to 1: finer near the top, where players need it.
/// Half way up are -17.8 dB.
constexpr float volumeToDb(float position) noexcept {
    const double v = position;
    const double p = v * (2.11527060954362 + v * (-1.83435992861297 +
                                                  v * (0.941062816522106 - v * 0.221074510317038)));
    return static_cast<float>(std::min(p, 1.0) * 60.0 - 60.0);
}
