#pragma once

#include <cmath>

/// The scale factor for a screen: 1 as long as 53 pixels are the 9 mm that a finger needs; on
/// denser ones it rises, by quarters, until 48 are.
inline double touchScale(double pixelsPerMillimetre) {
    const double finger = 9.0 * pixelsPerMillimetre;
    return finger <= 54.0 || !std::isfinite(finger) ? 1.0 : std::ceil(finger / 48.0 * 4.0) / 4.0;
}
