#include "effects/pitch/octaves/OctaveDivider.h"

OctaveDivider::OctaveDivider() {
    m_preFilter.designLowPass(0.0f, 700.0f, 0.7f);
    m_oneSmoother.designLowPass(0.0f, 100.0f, 0.7f);
    m_twoSmoother.designLowPass(0.0f, 100.0f, 0.7f);
    m_upperPeak.setTimes(1.0f / 998.52f, 1.0f / 91.06f, g_sampleRate);
    m_lowerPeak = m_upperPeak;
    m_amplitude.setTimes(1.0f / 1256.0f, 1.0f / 21.352f, g_sampleRate);
}

void OctaveDivider::process(std::span<const float> in, Part& oneDown, Part& twoDown) noexcept {
    const auto frames = static_cast<int32_t>(in.size());
    Part above, below, shape;
    m_preFilter.process(in.data(), above.data(), frames);
    for (int32_t i = 0; i < frames; ++i) {
        const float filtered = 1.208f * above[i];
        above[i] = filtered > 0.0f ? filtered : 0.0f;
        below[i] = filtered - above[i];
    }

    LevelMeter upper = m_upperPeak, lower = m_lowerPeak, amplitude = m_amplitude;  // in registers
    int comparator = m_comparator;
    unsigned rises = m_rises;
    for (int32_t i = 0; i < frames; ++i) {
        const int side = (in[i] > upper.step(above[i])) - (in[i] < -lower.step(below[i]));
        rises += side > 0 && comparator < 0;
        comparator = side != 0 ? side : comparator;
        oneDown[i] = rises & 1 ? -1.0f : 1.0f;
        twoDown[i] = (rises + 1) & 2 ? -1.0f : 1.0f;
        shape[i] = in[i] + amplitude.step(in[i]);
    }
    m_upperPeak = upper, m_lowerPeak = lower, m_amplitude = amplitude;
    m_comparator = comparator;
    m_rises = rises;

    m_oneSmoother.process(oneDown.data(), oneDown.data(), frames);
    m_twoSmoother.process(twoDown.data(), twoDown.data(), frames);
    for (int32_t i = 0; i < frames; ++i) oneDown[i] *= shape[i], twoDown[i] *= shape[i];
}
