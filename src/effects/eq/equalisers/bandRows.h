#pragma once

#include "effects/frame/paramTexts.h"

/// A knob that starts in the middle, where it changes nothing.
constexpr ParamRow centre(const char* label, ParamText text, ParamText given = text::tenths) {
    return {label, 0.5f, Control::CentredKnob, text, given};
}
