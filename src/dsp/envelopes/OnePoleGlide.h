#pragma once

#include <cmath>
#include <cstdint>

/// A one-pole parameter smoother. It follows a target without a jump: every step goes the same
/// share of the way that is left.
class OnePoleGlide {
public:
    /// Sets the time constant: 63 % of the way in this time.
    void setTime(float seconds, float sampleRate) noexcept {
        const float steps = seconds * sampleRate;
        m_kept = steps > 0.0f ? std::exp(-1.0f / steps) : 0.0f;
    }
    void setShare(float share) noexcept { m_kept = 1.0f - share; }
    void set(float target) noexcept {
        m_left += m_target - target;
        m_target = target;
    }
    /// Goes on from here to the target.
    void startFrom(float value) noexcept { m_left = value - m_target; }
    /// Is at its target.
    void arrive() noexcept { m_left = 0.0f; }

    float step() noexcept {
        m_left *= m_kept;
        return value();
    }
    float value() const noexcept { return m_target + m_left; }
    float target() const noexcept { return m_target; }

    /// Multiplies each sample by the next step. `in` and `out` may be the same memory.
    void scale(const float* in, float* out, int32_t frames) noexcept;

private:
    float m_target = 0.0f;
    float m_left = 0.0f;  // kept apart from the target, so that rounding can't hold it up
    float m_kept = 0.0f;
};
