/*
 * Bends samples along a transfer curve: a quartic, a rational function with clipping points, or a
 * symmetric rational one. The setters store the coefficients; the process methods pack them with
 * gains and operating point into a Range and hand the block to a free function. The average
 * methods take a start and an end for each sample and give the curve's mean between them.
 * Polynomial and rational curves share m_c[0], m_c[1] and the clipping points, so setting one kind
 * overwrites part of the other.
 */
#include "dsp/amp/AudioNonLinearCurve.h"

#include <algorithm>
#include <iterator>

#include "dsp/amp/tubes.h"
#include "dsp/math/hotLoop.h"

namespace {

// An index outside the table takes the nearest row, so -1 gives the first tube.
template <class Tube, std::size_t Count>
const Tube& tubeAt(const Tube (&tubes)[Count], int32_t index) noexcept {
    return tubes[std::clamp<int32_t>(index, 0, Count - 1)];
}

/// Where on its curve a stage works: gain, offset and clipping points of what goes in, and the gain
/// of what comes out.
struct Range {
    float inputGain;
    float operatingPoint;
    float low;
    float high;
    float outputGain;
    // The clipping points lie on the curve's own axis, after gain and operating point: with gain
    // 2, point 0.5 and limits -1 and 1, an input of 0.4 becomes 1.3 and is held at 1.
    float held(float x) const noexcept {
        return heldWithin(inputGain * x + operatingPoint, low, high);
    }
    // Both ends go in unclipped, along with the limits, since the mean needs to know how much of
    // the way lies beyond them.
    Way way(float from, float to) const noexcept {
        return {inputGain * from + operatingPoint, inputGain * to + operatingPoint, low, high};
    }
};

HOT_LOOP void bendQuartic(const float* in, float* out, int32_t frames, const Range range,
                          const float* coefficients) noexcept {
    // Writes to `out` cannot change a local copy, so the coefficients need not be read again for
    // each sample.
    const float c[5] = {coefficients[0], coefficients[1], coefficients[2], coefficients[3],
                        coefficients[4]};
    for (int32_t i = 0; i < frames; ++i) {
        out[i] = range.outputGain * quartic(c, range.held(in[i]));
    }
}

HOT_LOOP void bendRational(const float* in, float* out, int32_t frames, const Range range, float c0,
                           float c1, float d1, float d2) noexcept {
    for (int32_t i = 0; i < frames; ++i) {
        const float t = range.held(in[i]);
        out[i] = range.outputGain * (c0 + c1 * t) / (1.0f + d1 * t + d2 * t * t);
    }
}

HOT_LOOP void bendSymmetric(const float* in, float* out, int32_t frames, float inputGain,
                            float outputGain, const SymmetricRational curve) noexcept {
    for (int32_t i = 0; i < frames; ++i) out[i] = outputGain * curve(inputGain * in[i]);
}

HOT_LOOP void averageQuartic(const float* from, const float* to, float* out, int32_t frames,
                             const Range range, const float* coefficients) noexcept {
    const float c[5] = {coefficients[0], coefficients[1], coefficients[2], coefficients[3],
                        coefficients[4]};
    // Beyond a clipping point the curve stays flat, so these two values stand for the parts of the
    // way outside. They are the same for the whole block.
    const float atLow = quartic(c, range.low), atHigh = quartic(c, range.high);
    for (int32_t i = 0; i < frames; ++i) {
        const Way way = range.way(from[i], to[i]);
        out[i] = range.outputGain * way.mean(quarticMean(c, way.a, way.b), atLow, atHigh);
    }
}

HOT_LOOP void averageSmooth(const float* from, const float* to, float* out, int32_t frames,
                            const Range range, const SmoothMean mean) noexcept {
    // A way of no length has the plain value of the curve as its mean.
    const float atLow = mean(range.low, range.low), atHigh = mean(range.high, range.high);
    for (int32_t i = 0; i < frames; ++i) {
        const Way way = range.way(from[i], to[i]);
        out[i] = range.outputGain * way.mean(mean(way.a, way.b), atLow, atHigh);
    }
}

HOT_LOOP void averageSymmetric(const float* from, const float* to, float* out, int32_t frames,
                               float inputGain, float outputGain, const DiodeMean mean) noexcept {
    for (int32_t i = 0; i < frames; ++i) {
        out[i] = outputGain * mean(inputGain * from[i], inputGain * to[i]);
    }
}

}  // namespace

void AudioNonLinearCurve::setPolynomialCurve(float inputGain, float outputGain,
                                             float operatingPoint, float clipLow, float clipHigh,
                                             float c0, float c1, float c2, float c3,
                                             float c4) noexcept {
    m_inputGain = inputGain;
    m_outputGain = outputGain;
    m_operatingPoint = operatingPoint;
    m_clipLow = clipLow;
    m_clipHigh = clipHigh;
    std::ranges::copy(std::initializer_list<float>{c0, c1, c2, c3, c4}, m_c);
    // Comes last, as it reads both the operating point and the coefficients just stored. It
    // replaces c0 by whatever makes the curve 0 at that point.
    recenter();
}

// The denominator is 1 + d1*t + d2*t^2, so the coefficients must be scaled to a d0 of 1. Unlike
// the polynomial, this curve is not recentred and keeps its value at rest.
void AudioNonLinearCurve::setRationalCurve(float inputGain, float outputGain, float operatingPoint,
                                           float clipLow, float clipHigh, float c0, float c1,
                                           float /*d0*/, float d1, float d2) noexcept {
    m_inputGain = inputGain;
    m_outputGain = outputGain;
    m_operatingPoint = operatingPoint;
    m_clipLow = clipLow;
    m_clipHigh = clipHigh;
    m_c[0] = c0;
    m_c[1] = c1;
    m_d1 = d1;
    m_d2 = d2;
}

void AudioNonLinearCurve::setSymmetricRationalCurve(float inputGain, float outputGain, float c0,
                                                    float c1, float c2, float d0, float d1,
                                                    float d2) noexcept {
    m_inputGain = inputGain;
    m_outputGain = outputGain;
    m_diodes = DiodeMean({c0, c1, c2, d0, d1, d2});
}

void AudioNonLinearCurve::setPreampTube(int32_t index) noexcept {
    const PreampTube& tube = tubeAt(kPreampTubes, index);
    std::ranges::copy(tube.c, m_c);
    m_clipLow = tube.clipLow;
    m_clipHigh = tube.clipHigh;
    // Uses the operating point in force now; if that moves later, the curve must be recentred
    // again.
    recenter();
}

void AudioNonLinearCurve::setPreampTubeAt(int32_t index, float point) noexcept {
    const PreampTube& tube = tubeAt(kPreampTubes, index);
    const auto& c = tube.c;
    const double p = point;
    // Expands the quartic around p: its slope there, then half its second and a sixth of its third
    // derivative; the fourth coefficient stays. For x^2 and p = 0.5 this gives u + u^2, which is
    // (0.5 + u)^2 less its value at rest. That constant is left out from the start instead of
    // being subtracted from each sample, and the clipping points move down by p.
    const double c1 = c[1] + p * (2 * c[2] + p * (3 * c[3] + p * 4 * c[4]));
    const double c2 = c[2] + p * (3 * c[3] + p * 6 * c[4]);
    const double c3 = c[3] + p * 4 * c[4];
    setPolynomialCurve(1.0f, 1.0f, 0.0f, tube.clipLow - point, tube.clipHigh - point, 0.0f,
                       static_cast<float>(c1), static_cast<float>(c2), static_cast<float>(c3),
                       c[4]);
}

void AudioNonLinearCurve::setPowerTube(int32_t index) noexcept {
    const PowerTube& tube = tubeAt(kPowerTubes, index);
    m_c[0] = tube.c0;
    m_c[1] = tube.c1;
    m_d1 = tube.d1;
    m_d2 = tube.d2;
    m_clipLow = tube.clipLow;
    m_clipHigh = tube.clipHigh;
}

// The value taken off includes m_c[0] itself: with 0.2 there and 0.3 from the other terms, m_c[0]
// becomes -0.3 and the curve 0 at the point. Doing it again changes nothing but rounding.
void AudioNonLinearCurve::recenterAt(float point) noexcept { m_c[0] -= quartic(m_c, point); }

void AudioNonLinearCurve::processPolynomial(const float* in, float* out,
                                            int32_t frames) const noexcept {
    const Range range{m_inputGain, m_operatingPoint, m_clipLow, m_clipHigh, m_outputGain};
    bendQuartic(in, out, frames, range, m_c);
}

void AudioNonLinearCurve::processRational(const float* in, float* out,
                                          int32_t frames) const noexcept {
    const Range range{m_inputGain, m_operatingPoint, m_clipLow, m_clipHigh, m_outputGain};
    bendRational(in, out, frames, range, m_c[0], m_c[1], m_d1, m_d2);
}

void AudioNonLinearCurve::processSymmetricRational(const float* in, float* out,
                                                   int32_t frames) const noexcept {
    // The plain curve comes out of the same DiodeMean that the averaging form uses, so both follow
    // one set of coefficients.
    bendSymmetric(in, out, frames, m_inputGain, m_outputGain, m_diodes.curve());
}

void AudioNonLinearCurve::averagePolynomial(const float* from, const float* to, float* out,
                                            int32_t frames) const noexcept {
    const Range range{m_inputGain, m_operatingPoint, m_clipLow, m_clipHigh, m_outputGain};
    averageQuartic(from, to, out, frames, range, m_c);
}

void AudioNonLinearCurve::averageRational(const float* from, const float* to, float* out,
                                          int32_t frames) const noexcept {
    const Range range{m_inputGain, m_operatingPoint, m_clipLow, m_clipHigh, m_outputGain};
    // The 0 is the numerator's squared term and the 1 the denominator's constant, both fixed in
    // bendRational too; the two must stay alike.
    averageSmooth(from, to, out, frames, range, {m_c[0], m_c[1], 0.0, 1.0, m_d1, m_d2});
}

void AudioNonLinearCurve::averageSymmetricRational(const float* from, const float* to, float* out,
                                                   int32_t frames) const noexcept {
    averageSymmetric(from, to, out, frames, m_inputGain, m_outputGain, m_diodes);
}
