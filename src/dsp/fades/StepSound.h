#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "dsp/envelopes/Ramp.h"

/// Room on the stack for the frames of one step, or of a part of it.
class StepSound {
public:
    /// The samples are not set.
    explicit StepSound(std::size_t frames) noexcept : m_frames(frames) {}
    explicit StepSound(std::span<const float> sound) noexcept : m_frames(sound.size()) {
        std::ranges::copy(sound, m_samples.begin());
    }
    /// The mean of two channels; `right` is empty when there is only one.
    static StepSound middleOf(std::span<const float> left, std::span<const float> right) noexcept {
        StepSound middle(left);
        for (std::size_t i = 0; i < right.size(); ++i) middle[i] = 0.5f * (left[i] + right[i]);
        return middle;
    }
    static StepSound silence(std::size_t frames) noexcept {
        StepSound sound(frames);
        sound.m_samples.fill(0.0f);
        return sound;
    }

    float* data() noexcept { return m_samples.data(); }
    const float* data() const noexcept { return m_samples.data(); }
    float* begin() noexcept { return data(); }
    float* end() noexcept { return data() + m_frames; }
    const float* begin() const noexcept { return data(); }
    const float* end() const noexcept { return data() + m_frames; }
    std::size_t size() const noexcept { return m_frames; }
    int frames() const noexcept { return static_cast<int>(m_frames); }
    float& operator[](std::size_t i) noexcept { return m_samples[i]; }
    float operator[](std::size_t i) const noexcept { return m_samples[i]; }

private:
    alignas(32) std::array<float, kStepFrames> m_samples;
    std::size_t m_frames;
};
