#pragma once

#include "effects/frame/paramTexts.h"

// Rows and texts that equalisers share.

/// Four places for the number, and always a sign.
template <int most>
std::wstring signedDecibels(float value) {
    const float db = 2.0f * most * value - most;
    if (db >= 0.0f) return formatWide(db >= 10.0f ? L"+%1.1fdB" : L"+%1.2fdB", db);
    return formatWide(db > -10.0f ? L"%1.2fdB" : L"%1.1fdB", db);
}

/// A knob that starts in the middle, where it changes nothing.
constexpr ParamRow centre(const char* label, ParamText text, ParamText given = text::tenths) {
    return {label, 0.5f, Control::CentredKnob, text, given};
}
