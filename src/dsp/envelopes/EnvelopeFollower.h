/*
 * Tracks the level of a signal, moving a share of the gap to each sample's magnitude: one share
 * upwards, another downwards. The times are kept in seconds beside the shares, so that a new
 * sample rate can work the shares out again.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "dsp/math/shareOfStep.h"

/// A peak envelope follower with attack and release.
class EnvelopeFollower {
public:
    // Works out both shares from the default times; until then they are 0 and the envelope would
    // stand still.
    EnvelopeFollower() { setSampleRate(44100.0f); }

    void setAttack(float ms) noexcept {
        m_attackSeconds = ms / 1000.0f;
        m_attack = shareOfStep(m_attackSeconds * m_rate);
    }
    void setRelease(float ms) noexcept {
        m_releaseSeconds = ms / 1000.0f;
        m_release = shareOfStep(m_releaseSeconds * m_rate);
    }
    void setSampleRate(float rate) noexcept {
        m_rate = rate;
        m_attack = shareOfStep(m_attackSeconds * m_rate);
        m_release = shareOfStep(m_releaseSeconds * m_rate);
    }
    /// The least that the envelope rises in a sample, up to the signal.
    void setMinAttackStep(float step) noexcept { m_minAttackStep = step; }

    void processSample(float x) noexcept {
        const float gap = std::abs(x) - m_envelope;
        // The least step is capped by the gap, so it can't overshoot. With a gap of 0.001, an
        // attack of 0.01 and a least step of 0.0005, it rises by 0.0005.
        m_envelope +=
            gap > 0.0f ? std::max(gap * m_attack, std::min(gap, m_minAttackStep)) : gap * m_release;
    }
    float getEnvelope() const noexcept { return m_envelope; }
    void clear() noexcept { m_envelope = 0.0f; }

private:
    float m_attackSeconds = 0.1f;
    float m_releaseSeconds = 0.2f;
    float m_attack = 0.0f;
    float m_release = 0.0f;
    float m_rate = 44100.0f;
    float m_envelope = 0.0f;
    float m_minAttackStep = 0.0f;
};
