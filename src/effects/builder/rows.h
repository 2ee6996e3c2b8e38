#pragma once

#include <algorithm>

#include "dsp/math/toInt.h"
#include "effects/frame/ParamRow.h"
#include "effects/frame/knobLaws.h"

// Rows that many stages share. Unlike those of frame/rows.h, a value that is only asked about
// reads in tenths, but for lists, whose menus need every name.

constexpr ParamRow stageKnob(const char* label, float initial, ParamText text = text::tenths) {
    return {.label = label, .initial = initial, .text = text};
}
/// Its middle changes nothing.
constexpr ParamRow stageCentred(const char* label, ParamText text = text::tenths) {
    return {.label = label, .initial = 0.5f, .control = Control::CentredKnob, .text = text};
}
constexpr ParamRow stageSwitch(const char* label, float initial, ParamText text = text::tenths) {
    return {.label = label, .initial = initial, .control = Control::Switch, .text = text};
}
constexpr ParamRow stageList(const char* label, float initial, ParamText text,
                             std::span<const float> codes) {
    return {.label = label,
            .initial = initial,
            .control = Control::List,
            .text = text,
            .given = text,
            .stops = codes};
}
/// Stored and read back, drives nothing.
constexpr ParamRow spareRow(float initial, ParamText text = text::tenths) {
    return {.label = "", .initial = initial, .control = Control::Hidden, .text = text};
}
