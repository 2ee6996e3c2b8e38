#include "dsp/FiltBiquad.h"

void FiltBiquad::setCoefficients(const BiquadCoefficients& c) noexcept {
    m_c = c;
    m_blocks.set(c);
}

void FiltBiquad::designPeaking(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::peaking(gainDb, freqHz, q));
}

void FiltBiquad::designLowPass(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::lowPass(gainDb, freqHz, q));
}

void FiltBiquad::designHighPass(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::highPass(gainDb, freqHz, q));
}

void FiltBiquad::designBandPass(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::bandPass(gainDb, freqHz, q));
}

void FiltBiquad::designLowShelf(float gainDb, float freqHz, float slope) noexcept {
    setCoefficients(biquad::lowShelf(gainDb, freqHz, slope));
}

void FiltBiquad::designHighShelf(float gainDb, float freqHz, float slope) noexcept {
    setCoefficients(biquad::highShelf(gainDb, freqHz, slope));
}

void FiltBiquad::designFirstOrderShelf(double dcGain, double nyquistGain, double freqHz) noexcept {
    setCoefficients(biquad::firstOrderShelf(dcGain, nyquistGain, freqHz));
}

void FiltBiquad::preparePeaking(float freqHz, float q) noexcept {
    m_peakFreqHz = freqHz;
    m_peakQ = q;
    m_peakPrepared = true;
}

void FiltBiquad::setPeakingGainSmoothed(float gainDb) noexcept {
    const float next = m_peakGainDb + (gainDb - m_peakGainDb) * 0.01f;
    if (next == m_peakGainDb && !m_peakPrepared) return;  // it has arrived
    m_peakGainDb = next;
    m_peakPrepared = false;
    designPeaking(m_peakGainDb, m_peakFreqHz, m_peakQ);
}

void FiltBiquad::processPrecise(const float* in, float* out, int32_t frames) noexcept {
    const auto [b0, b1, b2, a1, a2] = m_c;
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
