#pragma once

#include <algorithm>
#include <cmath>

#include "core/text/numbers.h"
#include "dsp/envelopes/KnobTaper.h"

// From stored values, which may be anything, to what they stand for.

/// Where a knob stands, from 0 to 1.
constexpr float turned(float value) noexcept { return std::clamp(value, 0.0f, 1.0f); }

/// The usual taper: fine at the low end, 0.9988 at the top.
inline float tapered(float value) noexcept { return KnobTaper::gainAt(0, turned(value)); }

/// For times: next to nothing until the middle, then ever steeper. Lowest at 0.28.
constexpr float timeTapered(float knob) noexcept {
    return 0.00040519976f + knob * (0.081999624f + knob * (-0.93320858f + knob * 1.8518901f));
}

/// The one of `entries` whose code (0, 0.001, 0.002...) is nearest.
inline int nearestCode(float value, int entries) noexcept {
    return std::clamp(toInt(std::floor(1000.0 * value + 0.5)), 0, entries - 1);
}
