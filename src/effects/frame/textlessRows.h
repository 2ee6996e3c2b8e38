#pragma once

#include "effects/frame/ParamRow.h"

// Rows of parameters for which the effect itself has no text and reports the plain range; only the
// panel says what they hold.

namespace text {
inline std::wstring none(float) { return {}; }
}  // namespace text

constexpr ParamRow textlessKnob(const char* label, ParamText shown) {
    return {.label = label, .initial = 0.0f, .text = text::none, .shown = shown};
}
constexpr ParamRow textlessSwitch(const char* label) {
    return textlessKnob(label, nullptr).as(Control::Switch);
}
constexpr ParamRow textlessList(const char* label, float initial, ParamText shown,
                                std::span<const float> stops) {
    ParamRow row = textlessKnob(label, shown).as(Control::List);
    row.initial = initial;
    row.stops = stops;
    return row;
}
inline constexpr ParamRow kTextlessSpare = textlessKnob("", nullptr).as(Control::Hidden);

/// An effect without a text for parameters beyond its last.
template <class Base>
class TextlessBeyond : public Base {
public:
    using Base::getParameterText;
    std::wstring getParameterText(int32_t index) override {
        return this->has(index) ? Base::getParameterText(index) : L"";
    }

protected:
    using Base::Base;
};
