/*
 * Holds the presets of nine rooms and the rows of the panel that picks and adjusts one, with the
 * conversions behind the panel's texts. The Type value becomes an index into the room table, and
 * its text is the name found there. The rows stand in the order of DnSampleKnob, so a knob's
 * number is its place in the table.
 */
#pragma once

#include <algorithm>

#include "core/text/formatWide.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/math/toInt.h"
#include "effects/frame/rows.h"

// The rooms, halls and plates of the reverb for user-built amplifiers, and its panel.

enum DnSampleKnob { Level, Damping, Mix, Size, LowCut, HighCut, Type };

/// How a knob goes through its range; numbers of KnobTaper.
enum RoomTaper { Straight = 6, Fast = 4, Faster = 5 };

// Size and returning treble each have two ends and a taper that leads from one to the other. The
// reflections and the reverb have a gain and a shelf each, so the two can be coloured apart.
struct DnSampleRoom {
    const wchar_t* name;
    float leastSize, mostSize;
    RoomTaper sizeTaper;
    float leastHz, mostHz;  // of the treble that comes back
    RoomTaper dampTaper;
    float reflections, reverb, wet;
    FilterRow reflectionShelf, reverbShelf;
};

// clang-format off
inline constexpr DnSampleRoom kDnSampleRooms[] = {
    {L"Room Studio A", 0.35f, 0.65f,  Straight, 2400,  5000, Straight, 0.999f, 0.5f,   0.7f,  {biquad::highShelf, -12.95f, 2600, 2}, {biquad::highShelf,  -8.8f, 6000, 1.8f}},
    {L"Room Studio B", 0.4f,  0.7f,   Straight, 1600,  7000, Straight, 0.9f,   0.75f,  0.75f, {biquad::highShelf, -10.95f, 2600, 2}, {biquad::highShelf,  -8.8f, 6000, 1.8f}},
    {L"Chamber",       0.75f, 0.85f,  Straight, 2000, 20000, Straight, 0.899f, 0.899f, 0.7f,  {biquad::highShelf,  -6.2f,  1750, 2}, {biquad::highShelf,  -6.5f, 3000, 2}},
    {L"Hall Natural",  0.82f, 0.96f,  Straight, 4000, 24000, Faster,   0.699f, 0.999f, 0.75f, {biquad::highShelf, -13.2f,  2600, 1}, {biquad::highShelf, -17.3f, 2600, 1}},
    {L"Hall Medium",   0.75f, 0.9f,   Straight, 4000, 24000, Faster,   0.699f, 0.999f, 0.7f,  {biquad::highShelf, -13.2f,  2600, 1}, {biquad::highShelf, -12.8f, 2600, 1}},
    {L"Hall Ambient",  0.88f, 0.999f, Faster,   6000, 24000, Straight, 0.499f, 0.999f, 0.75f, {biquad::highShelf, -13.2f,  1424, 1}, {biquad::highShelf, -15.3f, 2600, 1}},
    {L"Plate Short",   0.6f,  0.8f,   Straight, 3000, 12000, Faster,   0.499f, 0.999f, 0.75f, {biquad::lowShelf,  -14.9f,  1424, 2}, {biquad::lowShelf,  -16.9f, 1424, 2}},
    {L"Plate Rich",    0.7f,  0.9f,   Straight, 4000, 24000, Fast,     0.499f, 1.25f,  0.85f, {biquad::lowShelf,  -14.9f,  1424, 2}, {biquad::lowShelf,  -14.9f, 1424, 2}},
    {L"Plate Long",    0.75f, 0.95f,  Straight, 8000, 24000, Fast,     0.499f, 0.999f, 0.75f, {biquad::lowShelf,  -14.9f,  1424, 2}, {biquad::lowShelf,  -14.9f, 1424, 2}},
};
// clang-format on

inline int32_t dnSampleTypeOf(float value) noexcept {
    // Only the top is limited: a value past the last stop gives the last room, index 8. A negative
    // index passes through, so a caller must check for it before reading the table.
    return std::min<int32_t>(codeIndex(value, 10.0f), std::ssize(kDnSampleRooms) - 1);
}
inline std::wstring dnSampleTypeText(float value) {
    const int32_t type = dnSampleTypeOf(value);
    // A negative index would read in front of the table, so it becomes a text of its own.
    return type < 0 ? L"Error" : kDnSampleRooms[type].name;
}
// Rises from 20 Hz at 0 to 400 Hz at 1; 0.5 gives 210 Hz.
inline float dnSampleLowCutHz(float value) noexcept { return 380.0f * value + 20.0f; }
// Runs backwards, so that turning the knob up cuts more: 0 gives 8000 Hz, 0.5 gives 4500 Hz and 1
// gives 1000 Hz. With both cuts initially at 0, the panel starts with the widest band.
inline float dnSampleHighCutHz(float value) noexcept { return (1.0f - value) * 7000.0f + 1000.0f; }

// One stop for each room, a tenth apart, in the order of kDnSampleRooms. The initial 0.2 is
// therefore index 2, the chamber. A room added to the table needs its stop here too.
inline constexpr float kDnSampleTypes[] = {0.0f, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f};
inline constexpr ParamRow kDnSampleRows[] = {
    knobRow("Level", 0.8f),
    knobRow("Damping", 0.3f),
    knobRow("Mix", 0.5f),
    knobRow("Size", 0.5f),
    {.label = "Low Cut",
     .initial = 0.0f,
     .text = [](float value) { return formatWide(L"%1.1fHz", dnSampleLowCutHz(value)); }},
    {.label = "High Cut",
     .initial = 0.0f,
     .text = [](float value) { return formatWide(L"%1.1fHz", dnSampleHighCutHz(value)); }},
    {.label = "Type",
     .initial = 0.2f,
     .control = Control::List,
     .text = dnSampleTypeText,
     .stops = kDnSampleTypes},
};
