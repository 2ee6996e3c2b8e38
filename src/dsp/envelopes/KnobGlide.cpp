#include "dsp/envelopes/KnobGlide.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"

namespace {

HOT_LOOP void multiplyAdd(const float* in, float gain, std::span<float> out) noexcept {
    for (std::size_t i = 0; i < out.size(); ++i) out[i] += gain * in[i];
}

HOT_LOOP void fillWith(float value, std::span<float> out) noexcept {
    for (float& each : out) each = value;
}

}  // namespace

bool KnobGlide::hasArrived() noexcept {
    m_wasHeard = true;
    const float target = m_glide.target();
    if (std::abs(m_glide.value() - target) > 1e-7f * std::abs(target) + 1e-9f) return false;
    m_glide.jumpTo(target);
    return true;
}

void KnobGlide::fill(std::span<float> steps) noexcept {
    if (hasArrived()) return fillWith(value(), steps);
    Glide moving = m_glide;  // in registers
    for (float& step : steps) step = moving.step();
    m_glide = moving;
}

void KnobGlide::scale(std::span<float> block) noexcept {
    if (hasArrived() && value() == 1.0f) return;
    m_glide.scale(block.data(), block.data(), static_cast<int32_t>(block.size()));
}

void KnobGlide::addTo(std::span<float> block, const float* in) noexcept {
    if (isSilent()) return;
    if (hasArrived()) return multiplyAdd(in, value(), block);
    Glide moving = m_glide;
    for (float& sample : block) sample += moving.step() * *in++;
    m_glide = moving;
}
