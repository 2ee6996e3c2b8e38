/*
 * Applies a gliding gain in two phases: sample by sample while the gain moves, then as one
 * constant factor for the rest of the block.
 */
#include "dsp/envelopes/OnePoleGlide.h"

#include "dsp/math/hotLoop.h"

namespace {

HOT_LOOP void multiply(const float* in, float* out, int32_t frames, float gain) noexcept {
    for (int32_t i = 0; i < frames; ++i) out[i] = in[i] * gain;
}

}  // namespace

void OnePoleGlide::scale(const float* in, float* out, int32_t frames) noexcept {
    // The fixed part keeps the threshold above 0 when the target is 0.
    const float near = 1e-7f * std::abs(m_target) + 1e-9f;  // nobody hears the rest
    OnePoleGlide moving = *this;                            // in registers: `out` can't be this
    int32_t i = 0;
    for (; i < frames && std::abs(moving.m_left) > near; ++i) out[i] = in[i] * moving.step();
    if (i < frames) {
        moving.m_left = 0.0f;
        multiply(in + i, out + i, frames - i, m_target);
    }
    *this = moving;
}
