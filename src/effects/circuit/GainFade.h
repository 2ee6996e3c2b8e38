#pragma once

#include <algorithm>
#include <span>

#include "dsp/math/smoothStep.h"

/// A gain that goes to a new target along an S-curve, without a corner that could be heard. What
/// is set meanwhile waits for its turn.
class GainFade {
public:
    void setTarget(float target) noexcept { m_target = target; }
    void jumpTo(float target) noexcept {
        m_from = m_to = m_target = target;
        m_left = 0;
    }
    /// Rises again from silence.
    void restart() noexcept {
        m_from = 0.0f;
        m_to = m_target;
        m_left = kFrames;
    }
    bool isSilent() const noexcept { return m_left == 0 && m_to == 0.0f; }

    void scale(std::span<float> sound) noexcept {
        if (m_left == 0 && m_target != m_to) {
            m_from = m_to;
            m_to = m_target;
            m_left = kFrames;
        }
        const auto fading = sound.first(std::min<std::size_t>(sound.size(), m_left));
        for (float& sample : fading) {
            const float left = static_cast<float>(--m_left) / kFrames;
            sample *= m_to + (m_from - m_to) * smoothStep(left);
        }
        for (float& sample : sound.subspan(fading.size())) sample *= m_to;
    }

private:
    static constexpr int kFrames = 768;  // 17 ms, or 9 where the rate is doubled

    float m_from = 0.0f;
    float m_to = 0.0f;
    float m_target = 0.0f;
    int m_left = 0;
};
