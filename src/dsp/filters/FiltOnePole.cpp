/*
 * Turns cutoffs into coefficients and runs a block through a first-order filter as low-pass,
 * high-pass or DC blocker. The three differ just in the Section given to run(), which works out y
 * = b0*x + b1*x1 + pole*y1 and leaves x1 and y1 in the object for the next block. Cutoffs are
 * converted with the g_sampleRate of that moment, so after a change of rate they must be set
 * again.
 */
#include "dsp/filters/FiltOnePole.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

/// Minus the exponent of a first-order pole; below 0 Hz, or for no number at all, that of 0 Hz.
double decayPerSample(float hz) noexcept {
    return 2.0 * std::numbers::pi * std::max(0.0, static_cast<double>(hz)) / g_sampleRate;
}
float poleOf(float hz) noexcept { return static_cast<float>(std::exp(-decayPerSample(hz))); }

/// The coefficients of FirstOrderLanes, which is all three forms.
struct Section {
    float b0;
    float b1;
    float pole;
};

HOT_LOOP void run(const Section s, const float* in, float* out, int32_t frames, float& x1,
                  float& y1) noexcept {
    int32_t i = 0;
    if (frames >= kLanes) {
        FirstOrderLanes filter(s.b0, s.b1, s.pole, x1, y1);
        for (; i + kLanes <= frames; i += kLanes) {
            Lanes x;
            loadLanes(in + i, x);
            filter.step(x);
            storeLanes(x, out + i);
        }
        x1 = filter.x1();
        y1 = filter.y1();
    }
    for (; i < frames; ++i) {
        // Read first, because out may be the same memory as in.
        const float x = in[i];
        out[i] = y1 = (s.b0 * x + s.b1 * x1) + s.pole * y1;
        x1 = x;
    }
}

}  // namespace

void FiltOnePole::setLowPassCutoff(float hz) noexcept {
    setLowPassCoefficient(lowPassCoefficient(hz));
}

void FiltOnePole::setHighPassCutoff(float hz) noexcept { m_highPass = poleOf(hz); }

void FiltOnePole::setDcBlockCutoff(float hz) noexcept { m_dcPole = poleOf(hz); }

float FiltOnePole::lowPassCoefficient(float hz) noexcept {
    // expm1 keeps the digits that 1 - exp() would lose at low cutoffs: 10 Hz at 48 kHz gives about
    // 0.001308.
    return static_cast<float>(-std::expm1(-decayPerSample(hz)));
}

void FiltOnePole::processLowPass(const float* in, float* out, int32_t frames) noexcept {
    // m_a1 holds c - 1, so a c of 0.25 gives y = 0.25*x + 0.75*y1.
    run({m_b0, 0.0f, -m_a1}, in, out, frames, m_x1, m_y1);
}

void FiltOnePole::processHighPass(const float* in, float* out, int32_t frames) noexcept {
    run({m_highPass, -m_highPass, m_highPass}, in, out, frames, m_x1, m_y1);
}

void FiltOnePole::processDcBlock(const float* in, float* out, int32_t frames) noexcept {
    run({1.0f, -1.0f, m_dcPole}, in, out, frames, m_x1, m_y1);
}
