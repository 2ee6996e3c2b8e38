#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "dsp/math/shareOfStep.h"

/// A peak level detector: it always falls, and a louder sample pulls it up again.
class LevelMeter {
public:
    /// Sets the time constants: 63 % of the way in these times.
    void setTimes(float attackSeconds, float releaseSeconds, float sampleRate) noexcept {
        m_attack = shareOfStep(attackSeconds * sampleRate);
        m_released = 1.0 - shareOfStep(releaseSeconds * sampleRate);
        m_kept = m_released * (1.0 - m_attack);
    }

    float step(float sample) noexcept {
        return static_cast<float>(m_value = after(m_value, sample));
    }
    /// Where a sample takes a level of `value`.
    double after(double value, float sample) const noexcept {
        constexpr float kLoudest = 1e6f;
        const double pull = m_attack * std::min(std::abs(sample), kLoudest);
        return std::max(m_released * value, m_kept * value + pull);
    }
    void process(std::span<const float> block) noexcept {
        LevelMeter moving = *this;  // in registers
        for (const float sample : block) moving.step(sample);
        *this = moving;
    }
    float value() const noexcept { return static_cast<float>(m_value); }
    void setValue(double value) noexcept { m_value = value; }

private:
    // In double precision, because a long release shows only in the last digits of its share.
    float m_attack = 0.0f;    // share of the gap that closes in a sample
    double m_released = 0.0;  // share that a sample leaves of the old value,
    double m_kept = 0.0;      // and when it is louder
    double m_value = 0.0;
};
