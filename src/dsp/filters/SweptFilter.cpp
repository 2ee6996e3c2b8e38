/*
 * Filters a block in place with a biquad whose coefficients change from sample to sample. A
 * process method hands run() the designer of its response; that fills a Design on the stack from
 * the curves of the Path, and then the recursion runs over the sound with it. The designers share
 * HalfAngle and Poles and differ in the numerator. The two state values pass from block to block,
 * whatever the response. frames must not exceed kLongest, the length of the curves.
 */
#include "dsp/filters/SweptFilter.h"

#include "dsp/math/hotLoop.h"
#include "dsp/sampleRate.h"

namespace {

/// Sine and cosine of half the angle of a frequency: for up to a quarter of the rate, to within
/// 1e-7. Low frequencies keep all their digits.
struct HalfAngle {
    HalfAngle(float hz, float perHz) noexcept {
        const float x = hz * perHz;
        const float s = x * x;
        sine = x * (1.0f + s * (-1.66666667e-1f + s * (8.33333333e-3f + s * -1.98412698e-4f)));
        cosine =
            1.0f + s * (-0.5f + s * (4.16666667e-2f + s * (-1.38888889e-3f + s * 2.48015873e-5f)));
    }
    float sine;
    float cosine;
};

/// The denominator of all responses.
struct Poles {
    // alpha is sin(w) / (2*q), since sin(w) is twice the product of sine and cosine of half the
    // angle; q must not be 0. Members are initialised in the order of their declaration, so alpha
    // has to stay before scale.
    Poles(const HalfAngle& half, float q) noexcept
        : alpha(half.sine * half.cosine / q),
          scale(1.0f / (1.0f + alpha)),
          rest(half.sine * half.sine) {}
    /// Low frequencies show only in how far these lie from -2 and 1.
    void store(SweptFilter::Design& to, int i) const noexcept {
        // This is -2*cos(w) / a0, rearranged so that float holds the small distance from -2 and
        // the subtraction is done in double. At 20 Hz and 48 kHz 4*rest is about 6.9e-6, less than
        // 60 steps of a float just below 2.
        to.a1[i] = static_cast<double>((4.0f * rest + 2.0f * alpha) * scale) - 2.0;
        to.a2[i] = 1.0 - static_cast<double>(2.0f * alpha * scale);
    }
    float alpha;
    float scale;  // 1 / a0
    float rest;   // half of 1 - cosine of the whole angle
};

float halfAnglePerHz() noexcept { return 3.14159265f / g_sampleRate; }

HOT_LOOP void designPeaking(const SweptFilter::Path& __restrict path, int frames, float perHz,
                            SweptFilter::Design& __restrict to) noexcept {
    for (int i = 0; i < frames; ++i) {
        const float amplitude = path.amplitude[i];
        // Multiplying q by the amplitude makes this alpha the cookbook's alpha / A, and `up` its
        // alpha * A. The gain at the centre is up / alpha: an amplitude of 2 gives 4, or 12 dB.
        const Poles poles(HalfAngle(path.hz[i], perHz), path.q[i] * amplitude);
        const float up = poles.alpha * amplitude * amplitude;
        to.b0[i] = (1.0f + up) * poles.scale;
        to.b1[i] = (4.0f * poles.rest - 2.0f) * poles.scale;
        to.b2[i] = (1.0f - up) * poles.scale;
        poles.store(to, i);
    }
}

HOT_LOOP void designLowPass(const SweptFilter::Path& __restrict path, int frames, float perHz,
                            SweptFilter::Design& __restrict to) noexcept {
    for (int i = 0; i < frames; ++i) {
        const Poles poles(HalfAngle(path.hz[i], perHz), path.q[i]);
        to.b0[i] = to.b2[i] = path.amplitude[i] * poles.rest * poles.scale;
        to.b1[i] = 2.0f * to.b0[i];
        poles.store(to, i);
    }
}

HOT_LOOP void designHighPass(const SweptFilter::Path& __restrict path, int frames, float perHz,
                             SweptFilter::Design& __restrict to) noexcept {
    for (int i = 0; i < frames; ++i) {
        const Poles poles(HalfAngle(path.hz[i], perHz), path.q[i]);
        // 1 - rest is (1 + cos(w)) / 2.
        to.b0[i] = to.b2[i] = (1.0f - poles.rest) * poles.scale;
        to.b1[i] = -2.0f * to.b0[i];
        poles.store(to, i);
    }
}

HOT_LOOP void designBandPass(const SweptFilter::Path& __restrict path, int frames, float perHz,
                             SweptFilter::Design& __restrict to) noexcept {
    for (int i = 0; i < frames; ++i) {
        const Poles poles(HalfAngle(path.hz[i], perHz), path.q[i]);
        to.b0[i] = poles.alpha * poles.scale;
        to.b1[i] = 0.0f;
        to.b2[i] = -to.b0[i];
        poles.store(to, i);
    }
}

}  // namespace

void SweptFilter::processPeaking(float* sound, int frames, const Path& path) noexcept {
    run(sound, frames, path, designPeaking);
}
void SweptFilter::processLowPass(float* sound, int frames, const Path& path) noexcept {
    run(sound, frames, path, designLowPass);
}
void SweptFilter::processHighPass(float* sound, int frames, const Path& path) noexcept {
    run(sound, frames, path, designHighPass);
}
void SweptFilter::processBandPass(float* sound, int frames, const Path& path) noexcept {
    run(sound, frames, path, designBandPass);
}

void SweptFilter::run(float* sound, int frames, const Path& path, Designer designer) noexcept {
    Design design;
    designer(path, frames, halfAnglePerHz(), design);
    double s1 = m_s1, s2 = m_s2;
    for (int i = 0; i < frames; ++i) {
        const double x = sound[i];
        // s1 is what earlier samples add to this output, s2 what they add to the next one.
        const double y = s1 + design.b0[i] * x;
        s1 = s2 + (design.b1[i] * x - design.a1[i] * y);
        s2 = design.b2[i] * x - design.a2[i] * y;
        sound[i] = static_cast<float>(y);
    }
    m_s1 = s1;
    m_s2 = s2;
}
