#include "dsp/math/peakOf.h"

#include <algorithm>
#include <bit>
#include <cstdint>

#include "dsp/math/hotLoop.h"

// Magnitudes sort as their bits do, and the compiler compares integers in vector lanes.
HOT_LOOP float peakOf(std::span<const float> block) noexcept {
    int32_t highest = 0;
    for (const float sample : block) {
        highest = std::max(highest, std::bit_cast<int32_t>(sample) & 0x7FFFFFFF);
    }
    return std::bit_cast<float>(highest);
}
