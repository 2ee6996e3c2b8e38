/*
 * Convolves a block directly with an FIR, working out many neighbouring outputs at once. firBlock
 * cuts the block into runs of 64, 32, 8 and single frames, and sumSideBySide adds up each run tap
 * by tap.
 */
#include "dsp/fir/firBlock.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"

namespace {

/// Neighbouring outputs, as many as fit into registers, each summed in the same order.
template <int Count>
[[gnu::always_inline]] inline void sumSideBySide(const float* taps, int32_t count, const float* x,
                                                 float* out) noexcept {
    float sums[Count] = {};
    for (int32_t j = 0; j < count; ++j) {
        for (int i = 0; i < Count; ++i) sums[i] += taps[j] * x[i - j];
    }
    std::copy_n(sums, Count, out);
}

}  // namespace

HOT_LOOP void firBlock(const float* taps, int32_t count, const float* x, float* out,
                       int32_t frames) noexcept {
    int32_t k = 0;
    // Each loop takes what the wider one left: 100 frames go as 64, 32 and four single ones.
    for (; k + 64 <= frames; k += 64) sumSideBySide<64>(taps, count, x + k, out + k);
    for (; k + 32 <= frames; k += 32) sumSideBySide<32>(taps, count, x + k, out + k);
    for (; k + 8 <= frames; k += 8) sumSideBySide<8>(taps, count, x + k, out + k);
    for (; k < frames; ++k) sumSideBySide<1>(taps, count, x + k, out + k);
}
