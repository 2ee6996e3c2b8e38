#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// The kind of control that stands for a parameter on the panel.
enum class Control : uint8_t {
    Knob,
    CentredKnob,  // the arc of light grows from the middle
    SteppedKnob,  // snaps to the stops
    Switch,       // two stops: on and off, or two voices with names (see withNames)
    List,         // a menu of the stops
    Fader,        // one band of an equaliser
    Treadle,      // a foot pedal's plate
    ReadOut,      // its text is shown, but nobody turns it
    Hidden,       // stored, but nothing to see
};

// The foot pedals that may move a treadle, as events name them.
inline constexpr char kWah[] = "Wah", kVolumePedal[] = "VolumePedal", kPitchPedal[] = "PitchPedal";

/// A text rule: it formats a stored value for display.
using ParamText = std::wstring (*)(float value);

namespace text {
std::wstring tenths(float value);  // 0.35 reads "3.5"
std::wstring onOff(float value);   // "ON" above 0.5
std::wstring offOn(float value);   // "ON" below 0.5

// For values that are stored in their unit.
std::wstring plainHertz(float hz);         // "120Hz", "1.25kHz"
std::wstring plainDecibels(float db);      // "-3.5dB"
std::wstring plainMilliseconds(float ms);  // "250ms"
std::wstring plainNumber(float value);     // "0.71"
}  // namespace text

/// From where to where a knob turns, in the unit that its parameter is stored in.
struct KnobSpan {
    float from = 0.0f;
    float to = 0.0f;
    bool isLogarithmic = false;  // equal turns give equal ratios; both ends lie above 0

    bool operator==(const KnobSpan&) const = default;
    /// The value at a position from 0 to 1, and the position of a value, held within the span.
    float valueAt(float position) const;
    float positionOf(float value) const;
};

inline constexpr float kUnitRange[] = {0.0f, 1.0f};
inline constexpr float kThreeStops[] = {0.0f, 0.5f, 1.0f};

/// One parameter of an effect. A table of these is all that presets, texts and panels need to know.
struct ParamRow {
    const char* label;  // UTF-8, on the panel
    float initial;      // of a new effect
    Control control = Control::Knob;
    ParamText text = text::tenths;   // of the stored value
    ParamText given = text::tenths;  // the text rule behind getParameterText(index, value)
    int32_t rangeType = 0;           // as in ParameterRange
    std::span<const float> range = kUnitRange;
    /// The values that a list, switch or stepped knob offers; none: those of `range`.
    std::span<const float> stops = {};
    const char* name = nullptr;       // where an effect answers with another name than its label
    const char* pedal = nullptr;      // of a treadle: kWah, kVolumePedal or kPitchPedal
    std::optional<float> start = {};  // when a player picks the effect, in place of `initial`

    // What follows concerns only the panel; the methods below set it.
    const char* card = nullptr;   // the title of the card that it stands in: "Band 2"
    bool isCardHead = false;      // a switch or list beside that title
    KnobSpan knobSpan = {};       // none: from the first to the last of `range`
    ParamText shown = nullptr;    // the text on the panel, in place of the effect's own
    bool litAtFirstStop = false;  // of a switch that is on there

    constexpr std::span<const float> choices() const { return stops.empty() ? range : stops; }
    constexpr KnobSpan travel() const {
        return knobSpan.from != knobSpan.to ? knobSpan : KnobSpan{range.front(), range.back()};
    }

    constexpr ParamRow startingAt(float value) const {
        return with(&ParamRow::start, std::optional(value));
    }
    /// Rows with the same title share a card. Its label may be "Band 2 Gain" or just "Gain".
    constexpr ParamRow inCard(const char* title) const { return with(&ParamRow::card, title); }
    /// The switch or list in the head of a card. While such a switch is off, its card is dark.
    constexpr ParamRow headOfCard(const char* title) const {
        return inCard(title).with(&ParamRow::isCardHead, true);
    }
    constexpr ParamRow linearSpan(float from, float to) const {
        return with(&ParamRow::knobSpan, KnobSpan{from, to, false});
    }
    constexpr ParamRow logSpan(float from, float to) const {
        return with(&ParamRow::knobSpan, KnobSpan{from, to, true});
    }
    /// Also names the entries of a list.
    constexpr ParamRow shownAs(ParamText panelText) const {
        return with(&ParamRow::shown, panelText);
    }
    /// A switch between two voices: the panel names them, where it would say "On" and "Off".
    constexpr ParamRow withNames() const { return shownAs(text); }
    constexpr ParamRow lightingFirst() const { return with(&ParamRow::litAtFirstStop, true); }
    constexpr ParamRow movedBy(const char* footPedal) const {
        return as(Control::Treadle).with(&ParamRow::pedal, footPedal);
    }
    constexpr ParamRow as(Control other) const { return with(&ParamRow::control, other); }

private:
    template <class Field>
    constexpr ParamRow with(Field ParamRow::*field, Field value) const {
        ParamRow row = *this;
        row.*field = value;
        return row;
    }
};

/// The same panel for another effect, which starts with another value. A label that no row has
/// doesn't compile.
template <std::size_t N>
consteval std::array<ParamRow, N> startingAt(const ParamRow (&rows)[N], std::string_view label,
                                             float value) {
    auto panel = std::to_array(rows);
    std::ranges::find(panel, label, &ParamRow::label)->start = value;
    return panel;
}

/// The parameters that differ from a new effect when a player picks it, and their values.
std::vector<std::pair<int, float>> startValues(std::span<const ParamRow> rows);

/// A meter on an effect's panel, fed by its realtime data.
struct MeterRow {
    const char* label;
    int32_t dataId;
    float empty;  // the reading that lights no block: -20 for a level in dB, 0 for a gain reduction
    float full;   // the one that lights all: 3, or -20
    const char* card = nullptr;
    int32_t element = 0;                   // which one, where the data holds several floats
    ParamText text = text::plainDecibels;  // of the reading; null: none
};
