/*
 * Convolves a block directly with an FIR in vectors of eight floats. firBlock works out 32 outputs
 * at a time, then 8, then single ones, and keeps the sums in registers until all taps are added.
 * It reads up to count - 1 samples before x, which the caller must provide.
 */
#include "dsp/firBlock.h"

#include "dsp/hotLoop.h"

namespace {

/// Eight neighbouring samples, wherever they lie in memory.
using Eight [[gnu::vector_size(32), gnu::aligned(4), gnu::may_alias]] = float;

}  // namespace

HOT_LOOP void firBlock(const float* taps, int32_t count, const float* x, float* out,
                       int32_t frames) noexcept {
    int32_t k = 0;
    for (; k + 32 <= frames; k += 32) {  // as many sums as fit into the registers
        Eight a{}, b{}, c{}, d{};
        const float* from = x + k;
        // `from` steps back one sample per tap: at k = 32 and j = 3 it points to x[29], and `a`
        // adds taps[3] times x[29] to x[36] for out[32] to out[39].
        for (int32_t j = 0; j < count; ++j, --from) {
            a += taps[j] * *reinterpret_cast<const Eight*>(from);
            b += taps[j] * *reinterpret_cast<const Eight*>(from + 8);
            c += taps[j] * *reinterpret_cast<const Eight*>(from + 16);
            d += taps[j] * *reinterpret_cast<const Eight*>(from + 24);
        }
        *reinterpret_cast<Eight*>(out + k) = a;
        *reinterpret_cast<Eight*>(out + k + 8) = b;
        *reinterpret_cast<Eight*>(out + k + 16) = c;
        *reinterpret_cast<Eight*>(out + k + 24) = d;
    }
    // At most 31 frames are left: three eights and seven single ones.
    for (; k + 8 <= frames; k += 8) {
        Eight sum{};
        for (int32_t j = 0; j < count; ++j) {
            sum += taps[j] * *reinterpret_cast<const Eight*>(x + k - j);
        }
        *reinterpret_cast<Eight*>(out + k) = sum;
    }
    for (; k < frames; ++k) {
        float sum = 0.0f;
        for (int32_t j = 0; j < count; ++j) sum += taps[j] * x[k - j];
        out[k] = sum;
    }
}
