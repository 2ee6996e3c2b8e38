#pragma once

#include <array>
#include <cmath>
#include <cstddef>
#include <cstdint>

#include "core/text/numbers.h"

/// Decodes the index of a list entry. Parameters keep the entry of a list as 0.001 times its index,
/// rounded to single precision. The product must be rounded too: in double precision 0.005 would
/// read as entry 4.
inline int32_t codeIndex(float value, float codesPerUnit = 1000.0f) noexcept {
    const float product = value * codesPerUnit;
    return toInt(std::floor(product));
}

/// The codes of the first entries.
template <std::size_t Count>
constexpr std::array<float, Count> makeCodes() noexcept {
    std::array<float, Count> codes{};
    for (std::size_t i = 0; i < Count; ++i) codes[i] = static_cast<float>(i * 0.001);
    return codes;
}

/// Whether `value` is the code of exactly this entry.
constexpr bool isCode(float value, int32_t index) noexcept {
    return value == static_cast<float>(index * 0.001);
}
