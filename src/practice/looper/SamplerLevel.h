#pragma once

#include <span>

/// A gain that follows its target through a one-pole smoother.
class SamplerLevel {
public:
    void jumpTo(float target) noexcept {
        m_level = m_target = target;
        m_framesLeft = 0;
    }
    void glideTo(float target) noexcept {
        if (target != m_target) m_framesLeft = kGlideFrames;
        m_target = target;
    }
    bool isUnity() const noexcept { return m_framesLeft == 0 && m_target == 1.0f; }

    /// `in` and `out` may be the same.
    void apply(std::span<const float> in, std::span<float> out) noexcept {
        std::size_t i = 0;
        for (; m_framesLeft > 0 && i < in.size(); ++i, --m_framesLeft) {
            m_level += (m_target - m_level) * 0.01;
            out[i] = static_cast<float>(m_level * in[i]);
        }
        const float steady = m_target;
        if (m_framesLeft == 0) m_level = steady;
        for (; i < in.size(); ++i) out[i] = steady * in[i];
    }

private:
    static constexpr int kGlideFrames = 1024;  // the step that is left then is 89 dB down

    double m_level = 1.0;
    float m_target = 1.0f;
    int m_framesLeft = 0;
};
