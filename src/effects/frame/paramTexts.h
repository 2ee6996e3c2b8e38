#pragma once

#include "core/text/formatWide.h"
#include "effects/frame/ParamRow.h"

// Display texts of parameters that map linearly from one size to another.
namespace text {

template <int from, int to>
std::wstring decibels(float value) {
    return formatWide(L"%1.1fdB", static_cast<float>(from) + static_cast<float>(to - from) * value);
}
/// From -most to most: three digits and their sign.
template <int most>
std::wstring signedDecibels(float value) {
    const float db = 2.0f * most * value - most;
    if (db >= 0.0f) return formatWide(db >= 10.0f ? L"+%1.1fdB" : L"+%1.2fdB", db);
    return formatWide(db > -10.0f ? L"%1.2fdB" : L"%1.1fdB", db);
}
template <int from, int to>
std::wstring wholeHertz(float value) {
    return formatWide(L"%1.0fHz", static_cast<float>(from) + static_cast<float>(to - from) * value);
}

inline std::wstring percent(float value) { return formatWide(L"%1.0f%%", 100.0f * value); }

}  // namespace text
