#pragma once

#include <array>
#include <string_view>

#include "core/text/formatWide.h"
#include "effects/frame/rows.h"

// What the panels of pattern delays share.

/// "Tap 1" to "Tap 16", each with an ending: the titles of cards and the labels of their rows.
struct TapLabels {
    constexpr explicit TapLabels(std::string_view ending) {
        for (std::size_t tap = 0; tap < m_texts.size(); ++tap) {
            auto next = std::ranges::copy(std::string_view("Tap "), m_texts[tap].begin()).out;
            if (tap >= 9) *next++ = '1';
            *next++ = static_cast<char>('0' + (tap + 1) % 10);
            std::ranges::copy(ending, next);
        }
    }
    constexpr const char* operator[](std::size_t tap) const { return m_texts[tap].data(); }

private:
    std::array<std::array<char, 16>, 16> m_texts = {};
};
inline constexpr TapLabels kTapCards(""), kTapTimes(" Time"), kTapLevels(" Level"),
    kTapPans(" Pan");

/// In degrees from the middle.
inline std::wstring tapPanText(float value) {
    const float side = 2.0f * value - 1.0f;
    if (std::abs(side) < 0.001f) return L"0";
    return formatWide(side < 0.0f ? L"%1.0f L" : L"%1.0f R", 90.0f * std::abs(side));
}
