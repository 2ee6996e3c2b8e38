/*
 * Moves a parameter to its target in control steps and applies it to blocks. plan() works out
 * where the next step ends and gives m_line that goal; the block methods walk along the line
 * through inSteps().
 */
#include "dsp/envelopes/Glide.h"

#include <cmath>

#include "dsp/sampleRate.h"

bool Glide::hasArrived() noexcept {
    m_wasHeard = true;
    const float near = 1e-7f * std::abs(m_target) + 1e-9f;
    if (std::abs(m_left) > near || std::abs(m_ahead) > near) return false;
    m_left = m_ahead = 0.0f;
    m_line.startFrom(m_target);
    return true;
}

const Ramp& Glide::plan() noexcept {
    if (hasArrived()) return m_line;
    // What a smoother keeps of its way in a step is exp(-x), here within 2 % up to x = 1.
    const float x = 2.0f * kStepFrames / (m_seconds * g_sampleRate);
    // Each smoother has half the time constant, hence the 2 in x. At x = 1 this gives 0.375, where
    // exp(-1) is 0.368.
    const float kept = 1.0f / (1.0f + x * (1.0f + x * (0.5f + x * 0.16666667f)));
    m_ahead *= kept;
    // Uses m_ahead as just updated: the second smoother follows the first.
    m_left = m_ahead + (m_left - m_ahead) * kept;
    m_line.reach(value());
    return m_line;
}

void Glide::fill(std::span<float> values) noexcept {
    inSteps(values, [this](std::span<float> part) { ::fill(part, m_line, m_at); });
}

void Glide::scale(std::span<float> block) noexcept {
    inSteps(block, [this](std::span<float> part) { ::scale(part, m_line, m_at); });
}

void Glide::scale(std::span<float> left, std::span<float> right) noexcept {
    // The copy serves the right channel before this one moves on, so both get the same values.
    Glide same = *this;
    same.scale(right);
    scale(left);
}

void Glide::addTo(std::span<float> block, const float* in) noexcept {
    inSteps(block, [&](std::span<float> part) {
        addScaled(part, in, m_line, m_at);
        in += part.size();
    });
}
