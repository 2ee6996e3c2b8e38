#pragma once

#include <cstdint>
#include <span>
#include <string>

/// What a finger meets on the panel.
enum class Control : uint8_t {
    Knob,
    CentredKnob,  // the arc of light grows from the middle
    SteppedKnob,  // snaps to the stops
    Switch,       // two stops
    List,         // a menu of the stops
    Fader,        // one band of an equaliser
    Treadle,      // a foot pedal's plate
    Hidden,       // stored, but nothing to see
};

/// Turns a stored value into what the player reads.
using ParamText = std::wstring (*)(float value);

namespace text {
std::wstring tenths(float value);  // 0.35 reads "3.5"
std::wstring onOff(float value);   // "ON" above 0.5
std::wstring offOn(float value);   // "ON" below 0.5
}  // namespace text

inline constexpr float kUnitRange[] = {0.0f, 1.0f};

/// One parameter of an effect. A table of these is all that presets, texts and panels need to know.
struct ParamRow {
    const char* label;  // UTF-8, on the panel
    float initial;      // of a new effect
    Control control = Control::Knob;
    ParamText text = text::tenths;   // of the stored value
    ParamText given = text::tenths;  // of a value that is only asked about
    int32_t rangeType = 0;           // as in ParameterRange
    std::span<const float> range = kUnitRange;
    /// The values that a list, switch or stepped knob offers; none: those of `range`.
    std::span<const float> stops = {};
    const char* name = nullptr;  // where an effect answers with another name than its label

    constexpr std::span<const float> choices() const { return stops.empty() ? range : stops; }
};
