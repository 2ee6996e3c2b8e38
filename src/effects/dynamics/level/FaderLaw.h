#pragma once

#include <algorithm>
#include <array>
#include <cmath>

/// From the position of a fader to decibels and back, along straight lines between six points.
struct FaderLaw {
    using Points = std::array<float, 6>;  // from the top of the fader down

    float dbAt(float position) const noexcept { return along(positions, gainsDb, position); }
    float positionOf(float db) const noexcept { return along(gainsDb, positions, db); }

    Points positions;
    Points gainsDb;

private:
    /// A segment without width gives its upper end.
    static float along(const Points& from, const Points& to, float x) noexcept {
        std::size_t lower = 1;
        while (lower + 1 < from.size() && x < from[lower]) ++lower;
        const float width = from[lower - 1] - from[lower];
        const float way = width > 0.0f ? std::clamp((x - from[lower]) / width, 0.0f, 1.0f) : 1.0f;
        return std::lerp(to[lower], to[lower - 1], way);
    }
};
