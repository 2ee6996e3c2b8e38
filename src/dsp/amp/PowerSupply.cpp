/*
 * Follows the peaks of the input with an envelope and turns the signal down while that envelope is
 * at or above the threshold.
 */
#include "dsp/amp/PowerSupply.h"

#include <cmath>

#include "dsp/math/shareOfStep.h"
#include "dsp/sampleRate.h"

void PowerSupply::setParameters(float attackSeconds, float releaseSeconds, float threshold,
                                float ratio) noexcept {
    m_attack = shareOfStep(attackSeconds * g_sampleRate);
    m_release = shareOfStep(releaseSeconds * g_sampleRate);
    m_threshold = threshold;
    // A ratio of 1 would divide by 0. With ratio 4, threshold 0.5 and envelope 0.9, m_k is 1/3 and
    // m_norm 0.75: the gain is 2/3, and 0.9 comes out as 0.6. At the threshold the gain is 1, so
    // nothing jumps.
    m_k = 1.0f / (ratio - 1.0f);
    m_norm = 1.0f / (m_k + 1.0f);
}

void PowerSupply::process(const float* in, float* out, int frames) noexcept {
    float envelope = m_envelope;
    for (int i = 0; i < frames; ++i) {
        const float level = std::abs(in[i]);
        envelope -= envelope * m_release;
        if (envelope < level) envelope += (level - envelope) * m_attack;
        // Above the threshold it grows by one part in `ratio`.
        const bool sags = envelope >= m_threshold;
        out[i] = sags ? in[i] * (m_threshold / envelope + m_k) * m_norm : in[i];
    }
    m_envelope = envelope;
}
