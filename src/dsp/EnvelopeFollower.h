#pragma once

#include <algorithm>
#include <cmath>

/// Follows the peaks of a signal.
class EnvelopeFollower {
public:
    EnvelopeFollower() { setSampleRate(44100.0f); }

    void setAttack(float ms) noexcept {
        m_attackSeconds = ms / 1000.0f;
        m_attack = shareOf(m_attackSeconds);
    }
    void setRelease(float ms) noexcept {
        m_releaseSeconds = ms / 1000.0f;
        m_release = shareOf(m_releaseSeconds);
    }
    void setSampleRate(float rate) noexcept {
        m_rate = rate;
        m_attack = shareOf(m_attackSeconds);
        m_release = shareOf(m_releaseSeconds);
    }
    /// The least that the envelope rises in a sample, up to the signal.
    void setMinAttackStep(float step) noexcept { m_minAttackStep = step; }

    void processSample(float x) noexcept {
        const float gap = std::abs(x) - m_envelope;
        m_envelope +=
            gap > 0.0f ? std::max(gap * m_attack, std::min(gap, m_minAttackStep)) : gap * m_release;
    }
    float getEnvelope() const noexcept { return m_envelope; }
    void clear() noexcept { m_envelope = 0.0f; }

private:
    /// The share of the gap that closes in a sample; all of it when there is no time.
    float shareOf(float seconds) const noexcept {
        const float samples = seconds * m_rate;
        return samples > 0.0f ? -std::expm1(-1.0f / samples) : 1.0f;
    }

    float m_attackSeconds = 0.1f;
    float m_releaseSeconds = 0.2f;
    float m_attack = 0.0f;
    float m_release = 0.0f;
    float m_rate = 44100.0f;
    float m_envelope = 0.0f;
    float m_minAttackStep = 0.0f;
};
