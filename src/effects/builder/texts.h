#pragma once

#include "core/text/formatWide.h"
#include "effects/frame/paramTexts.h"

// Texts that many stages share.
namespace text {

inline std::wstring fromOne(float value) { return formatWide(L"%1.1f", 10.0f * value + 1.0f); }
/// "%1.2fdB" along a straight line.
template <int from, int to>
std::wstring fineDecibels(float value) {
    return formatWide(L"%1.2fdB", static_cast<float>(from) + static_cast<float>(to - from) * value);
}

/// One text above the middle, another elsewhere.
struct TwoTexts {
    const wchar_t* above;
    const wchar_t* elsewhere;
};
template <const TwoTexts& texts>
std::wstring either(float value) {
    return value > 0.5f ? texts.above : texts.elsewhere;
}
/// Neither text at the middle itself: there the value shows.
template <const TwoTexts& texts>
std::wstring eitherOrNumber(float value) {
    return value == 0.5f ? tenths(value) : either<texts>(value);
}

inline constexpr TwoTexts kFilter = {L"Filter On", L"Filter Off"};
inline constexpr TwoTexts kBright = {L"Bright On", L"Bright Off"};

}  // namespace text
