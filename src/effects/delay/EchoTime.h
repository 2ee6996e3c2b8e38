#pragma once

#include <string>

#include "core/text/formatWide.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

// How delays write a time.

inline std::wstring wholeMsText(double ms) { return formatWide(L"%1.0fms", ms); }
/// Short times with more digits.
inline std::wstring fineMsText(double ms) {
    return formatWide(ms < 10.0 ? L"%1.2fms" : ms < 100.0 ? L"%1.1fms" : L"%1.0fms", ms);
}

/// The time follows the tempo while this is stored as 0.
inline constexpr ParamRow kFreeOrSyncRow = switchRow("Sync", 1.0f, text::offOn).lightingFirst();

/// The free time of the reverse delays, from 0.1 to 1 s.
inline double reverseSeconds(float knob) { return 0.9 * knob + 0.1; }
