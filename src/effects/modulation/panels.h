#pragma once

#include <cmath>

#include "core/text/formatWide.h"
#include "dsp/envelopes/Lfo.h"
#include "dsp/math/toInt.h"
#include "effects/frame/rows.h"

// Rows that many panels of this family share.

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

inline std::wstring modeText(float value) { return value > 0.5f ? L"Vibrato" : L"Chorus"; }
inline constexpr ParamRow kModeRow = switchRow("Mode", 0.0f, modeText).withNames();
