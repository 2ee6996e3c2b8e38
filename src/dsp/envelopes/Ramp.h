#pragma once

#include <span>

/// The control rate: how many frames pass between two updates of knobs and LFO. The same whatever
/// the blocks, so that they can't be heard.
inline constexpr int kStepFrames = 32;

/// A linear ramp, which interpolates a control value from one step to the next. New, or started
/// again, it begins at its first target.
class Ramp {
public:
    void restart() noexcept { m_fresh = true; }
    /// Stands here until it is told to reach another value.
    void startFrom(float value) noexcept {
        m_from = value;
        m_slope = 0.0f;
        m_fresh = false;
    }
    /// Be there at the end of the step that begins now.
    void reach(float target) noexcept {
        if (m_fresh) return startFrom(target);
        m_from = end();
        m_slope = (target - m_from) / kStepFrames;
    }
    float end() const noexcept { return m_from + m_slope * kStepFrames; }
    float slope() const noexcept { return m_slope; }
    /// At a frame of the step, from 0.
    float at(int frame) const noexcept { return m_from + m_slope * static_cast<float>(frame + 1); }

private:
    float m_from = 0.0f;
    float m_slope = 0.0f;
    bool m_fresh = true;
};

// Gains that move, for sounds that lie at `at` in the step.

void fill(std::span<float> values, const Ramp& line, int at) noexcept;
void scale(std::span<float> sound, const Ramp& gain, int at) noexcept;
/// Adds as many frames of `other` as `sum` has.
void addScaled(std::span<float> sum, const float* other, const Ramp& gain, int at) noexcept;
/// `sound` becomes `other` where the share is 0, and stays as it is where the share is 1.
void crossfade(std::span<float> sound, const float* other, const Ramp& share, int at) noexcept;
