#pragma once

#include <algorithm>
#include <string>

#include "core/text/formatWide.h"
#include "dsp/envelopes/KnobTaper.h"
#include "effects/frame/rows.h"

// How delays write a time, and the taper that many of their knobs have.

inline std::wstring wholeMsText(double ms) { return formatWide(L"%1.0fms", ms); }
/// Short times with more digits.
inline std::wstring fineMsText(double ms) {
    return formatWide(ms < 10.0 ? L"%1.2fms" : ms < 100.0 ? L"%1.1fms" : L"%1.0fms", ms);
}

/// The time follows the tempo while this is stored as 0.
inline constexpr ParamRow kFreeOrSyncRow = switchRow("Sync", 1.0f, text::offOn).lightingFirst();

/// The free time of the reverse delays, from 0.1 to 1 s.
inline double reverseSeconds(float knob) { return 0.9 * knob + 0.1; }

/// Presets may hold anything.
inline float withinKnob(float value) noexcept { return std::clamp(value, 0.0f, 1.0f); }

/// Rises slowly at first: 0.39 at 0.6, and 0.9988 at the end.
inline float audioTaper(float knob) noexcept { return KnobTaper::gainAt(0, knob); }
