/*
 * Turns stored values into display text, converts between a knob's position and its value, and
 * collects the start values of a table. valueAt and positionOf undo each other within a span whose
 * ends differ, and both hold their result inside it.
 */
#include "effects/frame/ParamRow.h"

#include <algorithm>
#include <cmath>

#include "core/text/formatWide.h"

namespace text {

std::wstring tenths(float value) { return formatWide(L"%1.1f", value * 10.0f); }
std::wstring onOff(float value) { return value > 0.5f ? L"ON" : L"OFF"; }
std::wstring offOn(float value) { return value < 0.5f ? L"ON" : L"OFF"; }

std::wstring plainHertz(float hz) {
    // The limits sit where rounding would add a digit: 999.5 reads "1.00kHz" rather than "1000Hz",
    // and 9995 reads "10.0kHz".
    if (hz < 999.5f) return formatWide(L"%1.0fHz", hz);
    return formatWide(hz < 9995.0f ? L"%1.2fkHz" : L"%1.1fkHz", hz / 1000.0f);
}
std::wstring plainDecibels(float db) {
    return formatWide(L"%1.1fdB", std::abs(db) < 0.05f ? 0.0f : db);  // never "-0.0"
}
std::wstring plainMilliseconds(float ms) { return formatWide(L"%1.0fms", ms); }
std::wstring plainNumber(float value) { return formatWide(L"%1.2f", value); }

}  // namespace text

float KnobSpan::valueAt(float position) const {
    if (!(position > 0.0f)) return from;
    if (position >= 1.0f) return to;
    return isLogarithmic ? from * std::pow(to / from, position) : std::lerp(from, to, position);
}

float KnobSpan::positionOf(float value) const {
    const float position =
        isLogarithmic ? std::log(value / from) / std::log(to / from) : (value - from) / (to - from);
    // A NaN, as from 0/0 when both ends equal the value, fails the comparison and gives 0.
    return position > 0.0f ? std::min(position, 1.0f) : 0.0f;
}

std::vector<std::pair<int, float>> startValues(std::span<const ParamRow> rows) {
    std::vector<std::pair<int, float>> values;
    for (int i = 0; i < std::ssize(rows); ++i) {
        if (rows[i].start) values.emplace_back(i, *rows[i].start);
    }
    return values;
}
