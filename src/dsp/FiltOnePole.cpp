/*
 * First-order low-pass, high-pass and DC-blocking filters, with coefficients worked out from
 * cutoffs in Hz. The three process methods share m_y1, and the last two also m_x1, so an object
 * should keep to one kind while a signal runs. Each works on local copies of the state and stores
 * them after the block.
 */
#include "dsp/FiltOnePole.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

/// Minus the exponent of a first-order pole; below 0 Hz, or for no number at all, that of 0 Hz.
double decayPerSample(float hz) noexcept {
    return 2.0 * std::numbers::pi * std::max(0.0, static_cast<double>(hz)) / g_sampleRate;
}
float poleOf(float hz) noexcept { return static_cast<float>(std::exp(-decayPerSample(hz))); }

}  // namespace

void FiltOnePole::setLowPassCutoff(float hz) noexcept {
    setLowPassCoefficient(lowPassCoefficient(hz));
}

// The pole is fixed here, so it has to be set again after g_sampleRate changes.
void FiltOnePole::setHighPassCutoff(float hz) noexcept { m_highPass = poleOf(hz); }

void FiltOnePole::setDcBlockCutoff(float hz) noexcept { m_dcPole = poleOf(hz); }

float FiltOnePole::lowPassCoefficient(float hz) noexcept {
    // This is 1 - pole, but expm1 keeps the digits that the subtraction would lose at low cutoffs,
    // where the pole is almost 1.
    return static_cast<float>(-std::expm1(-decayPerSample(hz)));
}

void FiltOnePole::processLowPass(const float* in, float* out, int32_t frames) noexcept {
    const float b0 = m_b0;
    const float a1 = m_a1;
    float y = m_y1;
    for (int32_t i = 0; i < frames; ++i) out[i] = y = b0 * in[i] - a1 * y;
    m_y1 = y;
}

void FiltOnePole::processHighPass(const float* in, float* out, int32_t frames) noexcept {
    const float c = m_highPass;
    float x1 = m_x1;
    float y = m_y1;
    for (int32_t i = 0; i < frames; ++i) {
        // Read before out[i] is written, so both may be the same memory.
        const float x = in[i];
        y = c * (x - x1) + c * y;  // only one product waits for the last output
        x1 = x;
        out[i] = y;
    }
    m_x1 = x1;
    m_y1 = y;
}

void FiltOnePole::processDcBlock(const float* in, float* out, int32_t frames) noexcept {
    const float pole = m_dcPole;
    float x1 = m_x1;
    float y = m_y1;
    for (int32_t i = 0; i < frames; ++i) {
        const float x = in[i];
        // Unlike the high-pass, the difference isn't scaled: with a pole of 0.9, a jump from 0 to
        // 1 gives 1, 0.9, 0.81 here and 0.9, 0.81 there.
        y = (x - x1) + pole * y;
        x1 = x;
        out[i] = y;
    }
    m_x1 = x1;
    m_y1 = y;
}
