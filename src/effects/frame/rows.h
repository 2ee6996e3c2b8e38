#pragma once

#include "dsp/math/toInt.h"
#include "effects/frame/ParamRow.h"

// Rows that many panels share.

inline constexpr auto kCodes = makeCodes<6>();

constexpr ParamRow knobRow(const char* label, float initial, ParamText text = text::tenths) {
    return {.label = label, .initial = initial, .text = text, .given = text};
}
/// Starts in the middle.
constexpr ParamRow centredRow(const char* label) {
    return {.label = label, .initial = 0.5f, .control = Control::CentredKnob};
}
constexpr ParamRow switchRow(const char* label, float initial, ParamText text = text::onOff) {
    return {.label = label,
            .initial = initial,
            .control = Control::Switch,
            .text = text,
            .given = text,
            .rangeType = 1};
}
/// A menu of these codes, which outlive it.
constexpr ParamRow codeListRow(const char* label, std::span<const float> codes, int initial,
                               ParamText text) {
    return {.label = label,
            .initial = codes[initial],
            .control = Control::List,
            .text = text,
            .given = text,
            .rangeType = 1,
            .range = codes};
}
/// A menu of up to six `entries`, stored as codes.
constexpr ParamRow listRow(const char* label, int initial, ParamText text, std::size_t entries) {
    return codeListRow(label, std::span(kCodes).first(entries), initial, text);
}
