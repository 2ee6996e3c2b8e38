#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "dsp/math/shareOfStep.h"

/// Follows the peaks of a sound: it always falls, and a louder sample pulls it up again.
class LevelMeter {
public:
    /// 63 % of the way in these times.
    void setTimes(float attackSeconds, float releaseSeconds, float sampleRate) noexcept {
        m_attack = shareOfStep(attackSeconds * sampleRate);
        m_released = 1.0f - shareOfStep(releaseSeconds * sampleRate);
        m_kept = m_released * (1.0f - m_attack);
    }

    float step(float sample) noexcept { return m_value = after(m_value, sample); }
    /// Where a sample takes a level of `value`.
    float after(float value, float sample) const noexcept {
        constexpr float kLoudest = 1e6f;
        const float pull = m_attack * std::min(std::abs(sample), kLoudest);
        return std::max(m_released * value, m_kept * value + pull);
    }
    void process(std::span<const float> block) noexcept {
        LevelMeter moving = *this;  // in registers
        for (const float sample : block) moving.step(sample);
        *this = moving;
    }
    float value() const noexcept { return m_value; }
    void setValue(float value) noexcept { m_value = value; }

private:
    float m_attack = 0.0f;    // share of the gap that closes in a sample
    float m_released = 0.0f;  // share that a sample leaves of the old value,
    float m_kept = 0.0f;      // and when it is louder
    float m_value = 0.0f;
};
