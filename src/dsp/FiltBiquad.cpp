/*
 * Holds one second-order filter whose designs come from the biquad functions and whose blocks run
 * through lanes(). process() keeps the last two inputs and outputs in m_heard, from which it
 * rebuilds the running state when m_lanesFit is false. processPrecise() keeps its own state in
 * m_s1 and m_s2 and leaves m_heard alone, so the two don't continue each other's signal.
 */
#include "dsp/FiltBiquad.h"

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

// Only notes the values; the next setPeakingGainSmoothed() designs the filter, even if the gain
// stays the same.
void FiltBiquad::preparePeaking(float freqHz, float q) noexcept {
    m_peakFreqHz = freqHz;
    m_peakQ = q;
    m_peakPrepared = true;
}

void FiltBiquad::setPeakingGainSmoothed(float gainDb) noexcept {
    // Closes a hundredth of the gap per call: from 0 dB towards 12 it goes to 0.12, then to about
    // 0.239. It has arrived when the step is too small to change the float, which may be just
    // short of the goal.
    const float next = m_peakGainDb + (gainDb - m_peakGainDb) * 0.01f;
    if (next == m_peakGainDb && !m_peakPrepared) return;  // it has arrived
    m_peakGainDb = next;
    m_peakPrepared = false;
    designPeaking(m_peakGainDb, m_peakFreqHz, m_peakQ);
}

void FiltBiquad::process(const float* in, float* out, int32_t frames) noexcept {
    if (frames <= 0) return;
    if (!m_lanesFit) {
        // How the old design would ring on says little about the new one; what was heard does.
        const auto [x1, x2, y1, y2] = m_heard;
        // The next two outputs if only silence followed, by the new coefficients. In the second,
        // x1 has moved on to the place of b2, and the silent input to that of b1.
        const double next = m_c.b1 * x1 + m_c.b2 * x2 - m_c.a1 * y1 - m_c.a2 * y2;
        const double after = m_c.b2 * x1 - m_c.a1 * next - m_c.a2 * y1;
        m_ringing = {static_cast<float>(next), static_cast<float>(after - next)};
    }
    // The inputs are read before the filter runs, as out may overwrite them. In a block of one
    // frame, the previous x1 and y1 move back a place instead.
    const float x2 = frames > 1 ? in[frames - 2] : m_heard.x1;
    const float y2 = m_heard.y1;
    m_heard = {in[frames - 1], x2, 0.0f, 0.0f};
    lanes().process(in, out, frames, m_ringing);
    m_heard.y1 = out[frames - 1];
    m_heard.y2 = frames > 1 ? out[frames - 2] : y2;
}

void FiltBiquad::processPrecise(const float* in, float* out, int32_t frames) noexcept {
    // The first state is the next output without input, the second leads to the one after.
    const double after = m_s2 - m_c.a1 * m_s1;
    // With m_s1 = 0.5, m_s2 = 0.9 and a1 = -1.8, the output after next is 0.9 + 0.9 = 1.8, so the
    // step is 1.3.
    BiquadLanes::Ringing ringing{static_cast<float>(m_s1), static_cast<float>(after - m_s1)};
    lanes().process(in, out, frames, ringing);
    // The same conversion backwards, with the new m_s1 needed for m_s2: 0.5 + 1.3 - 0.9 gives 0.9
    // again.
    m_s1 = ringing.next;
    m_s2 = (m_s1 + ringing.step) + m_c.a1 * m_s1;
}
