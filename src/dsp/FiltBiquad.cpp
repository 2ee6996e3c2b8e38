#include "dsp/FiltBiquad.h"

void FiltBiquad::designPeaking(float gainDb, float freqHz, float q) noexcept {
    m_c = biquad::peaking(gainDb, freqHz, q);
}

void FiltBiquad::designLowPass(float gainDb, float freqHz, float q) noexcept {
    m_c = biquad::lowPass(gainDb, freqHz, q);
}

void FiltBiquad::designHighPass(float gainDb, float freqHz, float q) noexcept {
    m_c = biquad::highPass(gainDb, freqHz, q);
}

void FiltBiquad::designBandPass(float gainDb, float freqHz, float q) noexcept {
    m_c = biquad::bandPass(gainDb, freqHz, q);
}

void FiltBiquad::designLowShelf(float gainDb, float freqHz, float slope) noexcept {
    m_c = biquad::lowShelf(gainDb, freqHz, slope);
}

void FiltBiquad::designHighShelf(float gainDb, float freqHz, float slope) noexcept {
    m_c = biquad::highShelf(gainDb, freqHz, slope);
}

void FiltBiquad::designFirstOrderShelf(double dcGain, double nyquistGain, double freqHz) noexcept {
    m_c = biquad::firstOrderShelf(dcGain, nyquistGain, freqHz);
}

void FiltBiquad::preparePeaking(float freqHz, float q) noexcept {
    m_peakFreqHz = freqHz;
    m_peakQ = q;
}

void FiltBiquad::setPeakingGainSmoothed(float gainDb) noexcept {
    m_peakGainDb += (gainDb - m_peakGainDb) * 0.01f;
    m_c = biquad::peaking(m_peakGainDb, m_peakFreqHz, m_peakQ);
}

void FiltBiquad::process(const float* in, float* out, int32_t frames) noexcept {
    const auto [b0, b1, b2, a1, a2] = m_c;
    float x1 = m_x1, x2 = m_x2, y1 = m_y1, y2 = m_y2;
    for (int32_t i = 0; i < frames; ++i) {
        const float x = in[i];
        // In this order a single product waits for the last output.
        const float y = (b0 * x + b1 * x1 + b2 * x2 - a2 * y2) - a1 * y1;
        x2 = x1;
        x1 = x;
        y2 = y1;
        y1 = y;
        out[i] = y;
    }
    m_x1 = x1, m_x2 = x2, m_y1 = y1, m_y2 = y2;
}

void FiltBiquad::processPrecise(const float* in, float* out, int32_t frames) noexcept {
    const double b0 = m_c.b0, b1 = m_c.b1, b2 = m_c.b2, a1 = m_c.a1, a2 = m_c.a2;
    // The first state without its feedback, so that a single product waits for the last output.
    double s1 = m_s1, s2 = m_s2, y = 0.0;
    for (int32_t i = 0; i < frames; ++i) {
        const double x = in[i];
        y = (s1 + b0 * x) - a1 * y;
        s1 = s2 + b1 * x;
        s2 = b2 * x - a2 * y;
        out[i] = static_cast<float>(y);
    }
    m_s1 = s1 - a1 * y;
    m_s2 = s2;
}
