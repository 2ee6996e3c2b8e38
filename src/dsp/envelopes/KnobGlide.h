#pragma once

#include <span>

/// A gain or a frequency that follows a knob, block by block, as two one-pole smoothers in a row:
/// it starts without a corner, which would tick. Until it is first heard it jumps to its target, so
/// that an effect starts as it was set.
class KnobGlide {
public:
    /// `share` of the way in each sample, on average: with 0.01 it arrives within 10 ms.
    KnobGlide(float share) noexcept : m_kept(1.0f - 2.0f * share) {}
    KnobGlide() noexcept : KnobGlide(0.01f) {}

    void set(float target) noexcept {
        m_ahead = m_wasHeard ? m_ahead + m_target - target : 0.0f;
        m_left = m_wasHeard ? m_left + m_target - target : 0.0f;
        m_target = target;
    }
    void jumpTo(float target) noexcept {
        m_target = target;
        m_ahead = m_left = 0.0f;
    }
    void arrive() noexcept { m_ahead = m_left = 0.0f; }
    /// Rises again from silence.
    void restart() noexcept { m_ahead = m_left = -m_target; }

    /// Writes the next steps.
    void fill(std::span<float> steps) noexcept;
    /// Multiplies each sample by the next step.
    void scale(std::span<float> block) noexcept;
    /// The same for `in`, which is added to the block.
    void addTo(std::span<float> block, const float* in) noexcept;

    float value() const noexcept { return m_target + m_left; }
    /// It stands at 0: what it would multiply needn't be computed.
    bool isSilent() noexcept { return hasArrived() && value() == 0.0f; }

private:
    bool hasArrived() noexcept;
    float step() noexcept {
        m_ahead *= m_kept;
        m_left = m_ahead + (m_left - m_ahead) * m_kept;
        return value();
    }

    float m_target = 0.0f;
    float m_kept;
    // The ways that are left, of the first smoother and of the second. Kept apart from the target,
    // so that rounding can't hold them up.
    float m_ahead = 0.0f;
    float m_left = 0.0f;
    bool m_wasHeard = false;
};
