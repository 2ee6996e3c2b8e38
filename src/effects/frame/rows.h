#pragma once

#include "dsp/math/toInt.h"
#include "effects/frame/ParamRow.h"

// Rows that many panels share. A value that is only asked about reads like the stored one.

inline constexpr auto kCodes = makeCodes<6>();

constexpr ParamRow knobRow(const char* label, float initial, ParamText text = text::tenths) {
    return {.label = label, .initial = initial, .text = text, .given = text};
}
/// Starts in the middle, which changes nothing.
constexpr ParamRow centredRow(const char* label, ParamText text = text::tenths) {
    return knobRow(label, 0.5f, text).as(Control::CentredKnob);
}
/// A menu of these stops, which outlive it. The effect reports them as its range.
constexpr ParamRow choiceRow(const char* label, float initial, ParamText text,
                             std::span<const float> stops) {
    ParamRow row = knobRow(label, initial, text).as(Control::List);
    row.rangeType = 1;
    row.range = stops;
    return row;
}
/// A menu of up to six `entries`, stored as codes.
constexpr ParamRow listRow(const char* label, int initial, ParamText text, std::size_t entries) {
    return choiceRow(label, kCodes[initial], text, std::span(kCodes).first(entries));
}
constexpr ParamRow switchRow(const char* label, float initial, ParamText text = text::onOff) {
    return choiceRow(label, initial, text, kUnitRange).as(Control::Switch);
}
