#pragma once

#include <string>

#include "core/formatWide.h"
#include "dsp/envelopes/KnobTaper.h"

// How delays write a time, and the taper that many of their knobs have.

inline std::wstring wholeMsText(double ms) { return formatWide(L"%1.0fms", ms); }
/// Short times with more digits.
inline std::wstring fineMsText(double ms) {
    return formatWide(ms < 10.0 ? L"%1.2fms" : ms < 100.0 ? L"%1.1fms" : L"%1.0fms", ms);
}

/// Rises slowly at first: 0.39 at 0.6, and 0.9988 at the end.
inline float audioTaper(float knob) noexcept { return KnobTaper::gainAt(0, knob); }
