/*
 * Applies a gliding knob value sample by sample. The block methods first ask hasArrived(): at rest
 * a plain loop with one value does the work, otherwise step() is called for each sample.
 */
#include "dsp/envelopes/KnobGlide.h"

#include <cmath>

#include "dsp/math/hotLoop.h"
#include "dsp/math/multiply.h"

namespace {

HOT_LOOP void multiplyAdd(const float* in, float gain, std::span<float> out) noexcept {
    for (std::size_t i = 0; i < out.size(); ++i) out[i] += gain * in[i];
}

HOT_LOOP void fillWith(float value, std::span<float> out) noexcept {
    for (float& each : out) each = value;
}

}  // namespace

// Asking counts as being heard. The tolerance grows with the target, about 1e-7 for 1, and has a
// floor of 1e-9 for a target of 0. Close enough, the rest is dropped.
bool KnobGlide::hasArrived() noexcept {
    m_wasHeard = true;
    const float near = 1e-7f * std::abs(m_target) + 1e-9f;
    if (std::abs(m_left) > near || std::abs(m_ahead) > near) return false;
    m_left = m_ahead = 0.0f;
    return true;
}

void KnobGlide::fill(std::span<float> steps) noexcept {
    if (hasArrived()) return fillWith(value(), steps);
    // The copy must be written back after the loop, or the next block would repeat this stretch.
    KnobGlide moving = *this;  // in registers
    for (float& step : steps) step = moving.step();
    *this = moving;
}

void KnobGlide::scale(std::span<float> block) noexcept {
    // At rest on 1 the block is left as it is.
    if (hasArrived()) return value() == 1.0f ? void() : multiply(block, value());
    KnobGlide moving = *this;
    for (float& sample : block) sample *= moving.step();
    *this = moving;
}

void KnobGlide::addTo(std::span<float> block, const float* in) noexcept {
    // Silence adds nothing, so `in` isn't read.
    if (isSilent()) return;
    if (hasArrived()) return multiplyAdd(in, value(), block);
    KnobGlide moving = *this;
    for (float& sample : block) sample += moving.step() * *in++;
    *this = moving;
}
