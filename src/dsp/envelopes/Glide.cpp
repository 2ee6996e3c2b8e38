#include "dsp/envelopes/Glide.h"

#include <algorithm>
#include <cmath>

#include "dsp/sampleRate.h"

bool Glide::hasArrived() noexcept {
    m_wasHeard = true;
    const float near = 1e-7f * std::abs(m_target) + 1e-9f;
    if (std::abs(m_left) > near || std::abs(m_ahead) > near) return false;
    m_left = m_ahead = 0.0f;
    m_line.jumpTo(m_target);
    return true;
}

const Ramp& Glide::plan() noexcept {
    if (hasArrived()) return m_line;
    // What a smoother keeps of its way in a step is exp(-x), here within 2 % up to x = 1.
    const float x = 2.0f * kStepFrames / (m_seconds * g_sampleRate);
    const float kept = 1.0f / (1.0f + x * (1.0f + x * (0.5f + x * 0.16666667f)));
    m_ahead *= kept;
    m_left = m_ahead + (m_left - m_ahead) * kept;
    m_line.reach(value());
    return m_line;
}

/// Calls `work(from, frames)` for each part of a block in which the line is straight.
template <class Work>
void Glide::inSteps(std::size_t frames, Work&& work) noexcept {
    for (std::size_t done = 0; done < frames;) {
        if (m_at == 0) plan();
        const bool isStill = m_at == 0 && m_left == 0.0f && m_ahead == 0.0f;
        const std::size_t most = isStill ? frames : static_cast<std::size_t>(kStepFrames - m_at);
        const std::size_t part = std::min(most, frames - done);
        work(done, part);
        if (!isStill) m_at = (m_at + static_cast<int>(part)) % kStepFrames;
        done += part;
    }
}

void Glide::fill(std::span<float> values) noexcept {
    inSteps(values.size(), [&](std::size_t from, std::size_t frames) {
        ::fill(values.subspan(from, frames), m_line, m_at);
    });
}

void Glide::scale(std::span<float> block) noexcept {
    inSteps(block.size(), [&](std::size_t from, std::size_t frames) {
        ::scale(block.subspan(from, frames), m_line, m_at);
    });
}

void Glide::scale(std::span<float> left, std::span<float> right) noexcept {
    Glide same = *this;
    if (!right.empty()) same.scale(right);
    scale(left);
}

void Glide::addTo(std::span<float> block, const float* in) noexcept {
    inSteps(block.size(), [&](std::size_t from, std::size_t frames) {
        addScaled(block.subspan(from, frames), in + from, m_line, m_at);
    });
}
