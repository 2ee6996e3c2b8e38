#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "effects/drive/driveParts.h"

// Pedals whose filters and gains follow their knobs along tables of points.

/// Piecewise-linear interpolation: `values` at the rising `points`, and straight lines between.
template <std::size_t N>
float between(const std::array<float, N>& points, const std::array<float, N>& values, float x) {
    std::size_t upper = 1;
    while (upper + 1 < N && x > points[upper]) ++upper;
    const float way = (x - points[upper - 1]) / (points[upper] - points[upper - 1]);
    return std::lerp(values[upper - 1], values[upper], std::min(way, 1.0f));
}

/// Where the potentiometer stands when the knob on the panel is here.
inline float potPosition(float knob) {
    return between<9>({0, 0.09, 0.18, 0.35, 0.5, 0.65, 0.82, 0.91, 1},
                      {0, 0.13, 0.25, 0.38, 0.5, 0.63, 0.75, 0.88, 1}, knob);
}

/// Settings that follow one knob: a row for each, with its values at the points.
template <std::size_t Points, std::size_t Rows>
struct Schedule {
    float (*position)(float knob);  // among the points
    std::array<float, Points> points;
    std::array<float, Points> rows[Rows];
};

// These are static: GCC 14 gives each file's own `schedule` a function that the linker merges with
// those of other files, where the schedules have the same name.

template <const auto& schedule, int row>
static float scheduled(float knob) {
    return between(schedule.points, schedule.rows[row], schedule.position(knob));
}
/// For a row in decibels.
template <const auto& schedule, int row>
static float scheduledGain(float knob) {
    return dbToGain(scheduled<schedule, row>(knob));
}

/// The number of a stage that follows a row of a schedule.
template <const auto& schedule, int row>
static constexpr Amount follows(const char* control) {
    return stage::map(control, scheduled<schedule, row>);
}

/// A gain that changes so much within a step of its knob that it needs a slower glide than `gain`.
constexpr Stage steepLevel(Amount factor) {
    constexpr float kLinearTaper = 6;
    return stage::taper(kLinearTaper, factor);
}
