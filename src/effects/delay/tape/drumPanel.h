#pragma once

#include <cmath>

#include "effects/delay/EchoTime.h"

// The panel of the drum echo.
namespace drum {

/// The four knobs of a channel. The left ones come first, then the right and the linked ones.
enum Knob { Drive, Repeat, Tone, Level, KnobCount };
// clang-format off
enum Param { FirstLinked = 8, SelectLeft = 12, SelectRight, Link, NoteType, TempoMode, TimeMode, Time, Wow,
             Mode, Heads };
// clang-format on
enum EchoMode { Once, Repeating, Swell };

inline int32_t entryOf(float code) noexcept { return toInt(std::round(1000.0 * code)); }

/// The first head is the lowest bit.
inline constexpr unsigned kHeadChoices[] = {0b0001, 0b0010, 0b0100, 0b1000, 0b0011, 0b0110, 0b1100,
                                            0b0101, 0b1010, 0b1101, 0b0111, 0b1110, 0b1001, 0b1111};
inline constexpr auto kHeadCodes = makeCodes<std::size(kHeadChoices)>();
inline bool isHeadChoice(float code) noexcept {
    return entryOf(code) >= 0 && entryOf(code) < std::ssize(kHeadChoices);
}
inline std::wstring headsText(float code) {
    if (!isHeadChoice(code)) return text::tenths(code);
    std::wstring text = L"1 2 3 4";
    for (std::size_t i = 0; i < 4; ++i) {
        if (!(kHeadChoices[entryOf(code)] >> i & 1)) text[2 * i] = L'-';
    }
    return text;
}
inline std::wstring noteTypeText(float code) {
    return entryOf(code) == 0 ? L"BPM NOTE" : entryOf(code) == 1 ? L"BPM DOT" : L"BPM TRIP";
}
inline std::wstring modeText(float code) {
    return entryOf(code) == Once ? L"ECHO" : entryOf(code) == Repeating ? L"REP" : L"SWELL";
}
inline std::wstring tempoModeText(float value) { return value > 0.5f ? L"BPM MODE" : L"TIME MODE"; }
inline std::wstring timeModeText(float value) { return value > 0.5f ? L"TIME MODE" : L"BPM MODE"; }
inline std::wstring toneText(float knob) { return text::tenths(2.0f * knob - 1.0f); }

inline constexpr const wchar_t* kLinkTexts[] = {L"LEFT (LINK OFF)", L"RIGHT (LINK OFF)",
                                                L"LINK ON"};
template <int Which>
std::wstring linkText(float value) {
    return value > 0.5f ? kLinkTexts[Which] : text::tenths(value);
}

/// The effect's own texts tell both sides at once, which is too long for a knob.
constexpr ParamRow knob(const char* label, float initial, const char* card,
                        ParamText shown = text::tenths) {
    return knobRow(label, initial).shownAs(shown).inCard(card);
}

// clang-format off
inline constexpr ParamRow kRows[] = {
    knob("Left Drive", 0.5f, "Left"),            knob("Left Repeat", 0.65f, "Left"),
    knob("Left Tone", 0.5f, "Left", toneText),   knob("Left Level", 0.5f, "Left"),
    knob("Right Drive", 0.5f, "Right"),          knob("Right Repeat", 0.65f, "Right"),
    knob("Right Tone", 0.5f, "Right", toneText), knob("Right Level", 0.5f, "Right"),
    knob("Drive", 0.5f, "Both"),                 knob("Repeat", 0.65f, "Both"),
    knob("Tone", 0.5f, "Both", toneText),        knob("Level", 0.5f, "Both"),
    switchRow("Left", 0.0f, linkText<0>).inCard("Link"),
    switchRow("Right", 0.0f, linkText<1>).inCard("Link"),
    switchRow("Link", 1.0f, linkText<2>).inCard("Link"),
    listRow("Note", 0, noteTypeText, 3).inCard("Time"),
    switchRow("Sync", 0.0f, tempoModeText).inCard("Time"),
    switchRow("Free Time", 1.0f, timeModeText).as(Control::Hidden),
    knobRow("Time", 0.5f).inCard("Time"),
    knobRow("Wow", 0.5f).inCard("Time"),
    listRow("Mode", Repeating, modeText, 3).inCard("Heads"),
    choiceRow("Heads", kHeadCodes[3], headsText, kHeadCodes).inCard("Heads"),
};
inline constexpr MeterRow kMeters[] = {
    {.label = "Output", .dataId = 0, .empty = 0.0f, .full = 1.0f, .card = "Heads", .text = nullptr},
};
// clang-format on

}  // namespace drum
