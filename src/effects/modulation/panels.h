#pragma once

#include <cmath>

#include "core/formatWide.h"
#include "dsp/Lfo.h"
#include "dsp/ParamRow.h"
#include "dsp/toInt.h"

// Rows that many panels share.

inline constexpr float kCodes[] = {0.0f, 0.001f, 0.002f, 0.003f, 0.004f, 0.005f};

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
/// A menu of `entries`, stored as codes.
constexpr ParamRow listRow(const char* label, int initial, ParamText text, std::size_t entries) {
    return {.label = label,
            .initial = kCodes[initial],
            .control = Control::List,
            .text = text,
            .given = text,
            .rangeType = 1,
            .range = {kCodes, entries}};
}

/// The waveforms of an Lfo, from the first on.
inline std::wstring waveformText(float value) { return Lfo::getWaveformName(codeIndex(value)); }
constexpr ParamRow shapeRow(Lfo::Waveform initial, std::size_t entries) {
    return listRow("Shape", initial, waveformText, entries);
}

/// A time in ms, for a knob that turns it by Law::Even.
template <int From, int To>
std::wstring evenText(float value) {
    return formatWide(L"%1.1f ms", From * std::pow(static_cast<double>(To) / From, value));
}

template <int From, int To>
std::wstring evenHzText(float value) {
    return formatWide(L"%1.0f Hz", From * std::pow(static_cast<double>(To) / From, value));
}
inline std::wstring halfTurnText(float value) { return formatWide(L"%1.0f\u00b0", 180.0 * value); }

inline constexpr ParamRow kSyncRow = switchRow("Sync", 0.0f);
