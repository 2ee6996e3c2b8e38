#pragma once

#include <bit>
#include <cstdint>
#include <span>

/// Whether every sample is finite: no NaN, no infinity. Looks at the exponents, which the compiler
/// does four at a time.
inline bool allFinite(std::span<const float> block) noexcept {
    constexpr uint32_t kExponent = 0x7F800000;
    uint32_t bad = 0;
    for (const float sample : block) {
        bad |= static_cast<uint32_t>((std::bit_cast<uint32_t>(sample) & kExponent) == kExponent);
    }
    return bad == 0;
}
