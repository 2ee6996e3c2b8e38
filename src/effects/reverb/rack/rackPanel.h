/*
 * Turns knob positions from 0 to 1 into the decibels, hertz and texts of the rack's panel. The
 * effect uses the same conversions for its filters and balance, so a change to one alters the
 * sound and its display together. RackKnob numbers the knobs, and kRackRows describes them by that
 * number.
 */
#pragma once

#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"
#include "effects/reverb/rack/rackRooms.h"

// The panel of the studio rack, and what its knobs mean.

enum RackKnob {
    // These are indices into kRackRows: a knob added or moved here must be added or moved there
    // too.
    Type,
    LowCut,
    PreDelay,
    Early,
    Presence,
    Late,
    Decay,
    HighDecay,
    Width,
    Balance,
    LowHz,
    LowGain,
    HighHz,
    HighGain,
    Mix,
};

inline std::wstring rackTypeText(float value) {
    const RackRoom* room = rackRoomOf(value);
    // A value between the listed types may have no room and is then shown as a number.
    return room ? room->name : text::tenths(value);
}
// From -16 dB at 0 to no cut at 1; the middle is -8 dB.
inline float rackLowCutDb(float value) noexcept { return 16.0f * value - 16.0f; }
inline std::wstring rackLowCutText(float value) {
    const float db = rackLowCutDb(value);
    // -8 shows as -8.00dB, -12 as -12.0dB.
    return formatWide(db > -10.0f ? L"%1.2fdB" : L"%1.1fdB", db);
}
inline std::wstring rackPreDelayText(float value) {
    const float ms = 100.0f * value;
    return formatWide(ms < 10.0f ? L"%1.1fms" : L"%1.0fms", ms);
}
inline std::wstring rackEarlyText(float value) {
    const float db = 18.0f * value - 9.0f;
    // The format writes a minus by itself but no plus.
    return formatWide(db > 0.0f ? L"+%1.1fdB" : L"%1.1fdB", db);
}
/// Of the side that is turned down.
inline float rackBalanceDb(float value) noexcept {
    // 0 dB in the middle and -12 dB at either end; 0.25 and 0.75 both give -6.
    return 24.0f * (value > 0.5f ? 1.0f - value : value) - 12.0f;
}
inline std::wstring rackBalanceText(float value) {
    // The letter names the side turned down; the exact middle reads L:0.0dB.
    return formatWide(value < 0.5f ? L"R:%.1fdB" : L"L:%.1fdB", rackBalanceDb(value));
}
inline float rackLowHz(float value) noexcept { return 1980.0f * value + 20.0f; }
inline std::wstring rackLowHzText(float value) {
    const float hz = rackLowHz(value);
    return formatWide(hz < 100.0f ? L"%1.2fHz" : hz < 1000.0f ? L"%1.1fHz" : L"%1.0fHz", hz);
}
inline float rackHighHz(float value) noexcept { return 4000.0f * value + 4000.0f; }
inline std::wstring rackHighHzText(float value) {
    return formatWide(L"%1.0fHz", rackHighHz(value));
}
inline float rackShelfDb(float value) noexcept { return 24.0f * value - 12.0f; }

inline constexpr float kRackTypes[] = {0.0f, 0.15f, 0.25f, 0.35f, 0.45f, 0.55f, 0.65f, 0.75f};
// In the order of RackKnob.
inline constexpr ParamRow kRackRows[] = {
    choiceRow("Type", 0.3f, rackTypeText, kRackTypes),
    knobRow("Low Cut", 0.5f, rackLowCutText),
    knobRow("Pre-Delay", 0.25f, rackPreDelayText),
    knobRow("Early", 0.4f, rackEarlyText),
    knobRow("Presence", 0.5f),
    knobRow("Late", 0.5f),
    knobRow("Decay", 0.5f),
    knobRow("High Decay", 0.5f),
    knobRow("Width", 0.5f, text::percent),
    centredRow("Balance", rackBalanceText),
    knobRow("Low Freq", 0.5f, rackLowHzText),
    centredRow("Low Gain", text::signedDecibels<12>),
    knobRow("High Freq", 0.5f, rackHighHzText),
    centredRow("High Gain", text::signedDecibels<12>),
    knobRow("Mix", 0.25f, text::percent),
};
