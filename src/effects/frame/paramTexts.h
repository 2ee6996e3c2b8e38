#pragma once

#include "core/text/formatWide.h"
#include "effects/frame/ParamRow.h"

// Display texts of parameters that map linearly from one size to another.
namespace text {

template <int from, int to>
std::wstring decibels(float value) {
    return formatWide(L"%1.1fdB", static_cast<float>(from) + static_cast<float>(to - from) * value);
}
template <int from, int to>
std::wstring wholeHertz(float value) {
    return formatWide(L"%1.0fHz", static_cast<float>(from) + static_cast<float>(to - from) * value);
}

inline std::wstring percent(float value) { return formatWide(L"%1.0f%%", 100.0f * value); }

}  // namespace text
