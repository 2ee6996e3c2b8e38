/*
 * Runs two one-pole low-passes side by side and keeps their states for the next block; with all
 * gains at 1, g1 and g2 are 0 and the input passes unchanged.
 */
#include "dsp/ThreeBandSplit.h"

void ThreeBandSplit::process(const float* in, float* out, int32_t frames) noexcept {
    const float c1 = m_c1, c2 = m_c2;
    const float p1 = 1.0f - c1, p2 = 1.0f - c2;
    // low*y1 + middle*(y2 - y1) + high*(x - y2), sorted by signal.
    const float g1 = m_low - m_middle, g2 = m_middle - m_high, g = m_high;
    float y1 = m_y1, y2 = m_y2;
    for (int32_t i = 0; i < frames; ++i) {
        const float x = in[i];
        y1 = c1 * x + p1 * y1;
        y2 = c2 * x + p2 * y2;
        out[i] = g * x + g1 * y1 + g2 * y2;
    }
    m_y1 = y1;
    m_y2 = y2;
}
