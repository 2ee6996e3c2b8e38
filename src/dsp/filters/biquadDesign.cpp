/*
 * Computes biquad coefficients from gain, frequency and Q or slope. The second-order shapes take
 * the cosine and sine of the corner from cornerAt(), form six raw coefficients and pass them to
 * normalised(), which divides by a0, limits the poles and replaces what isn't finite by a filter
 * that passes its input. firstOrderShelf() ends in the same step after its own arithmetic. Nothing
 * is kept between calls, but g_sampleRate is read anew, so a change of rate calls for a new
 * design.
 */
#include "dsp/filters/biquadDesign.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/sampleRate.h"

namespace {

/// What all cookbook shapes start from.
struct Corner {
    double cosW;
    double sinW;
    double alpha(float q) const noexcept {
        return sinW / (2.0 * std::max(0.001, static_cast<double>(q)));
    }
};

Corner cornerAt(double freqHz) noexcept {
    // At 0 Hz the poles would stand still on the unit circle.
    const double turns = std::clamp(freqHz / g_sampleRate, 0.00001, 0.49);
    // At 48 kHz the limits are 0.48 Hz and 23520 Hz. NaN passes through std::clamp and is caught
    // in normalised().
    const double w = 2.0 * std::numbers::pi * turns;
    return {std::cos(w), std::sin(w)};
}

/// The square root of the linear gain, as the cookbook's shapes want it.
double rootGain(float gainDb) noexcept { return std::pow(10.0, gainDb / 40.0); }

/// Divides by a0 and keeps the poles within the unit circle.
BiquadCoefficients normalised(double b0, double b1, double b2, double a0, double a1,
                              double a2) noexcept {
    constexpr double within = 1.0 - 1e-6;
    // Both poles lie within the circle if |a2| < 1 and |a1| < 1 + a2, so a2 is limited first and
    // the limit of a1 follows from it: a ratio of 1 becomes 0.999999, and a1 must then stay just
    // below 1.999999 in magnitude.
    const double product = std::clamp(a2 / a0, -within, within);
    const double limit = (1.0 + product) * (1.0 - 1e-12);
    const double sum = std::clamp(a1 / a0, -limit, limit);
    const BiquadCoefficients c{b0 / a0, b1 / a0, b2 / a0, sum, product};
    // A single infinite or NaN term spoils the whole sum, so one test covers all five.
    return std::isfinite(c.b0 + c.b1 + c.b2 + c.a1 + c.a2) ? c : BiquadCoefficients{};
}

/// Both shelves; the high one is the low one with the band turned round.
BiquadCoefficients shelf(float gainDb, float freqHz, float slope, double side) noexcept {
    const Corner corner = cornerAt(freqHz);
    const double a = rootGain(gainDb);
    const double s = std::max(0.001, slope * 0.25);
    // Steeper than the gain allows there is no such shelf; the steepest one stands in.
    const double bend = std::max(0.0001, (a + 1.0 / a) * (1.0 / s - 1.0) + 2.0);
    const double alpha = corner.sinW / 2.0 * std::sqrt(bend);
    // With a side of -1, cosW, b1 and a1 change sign, which mirrors the response about a quarter
    // of the rate: at 48 kHz a high shelf at 6 kHz is the low shelf at 18 kHz turned round.
    const double cosW = side * corner.cosW;
    const double edge = 2.0 * std::sqrt(a) * alpha;
    return normalised(
        a * ((a + 1.0) - (a - 1.0) * cosW + edge), side * 2.0 * a * ((a - 1.0) - (a + 1.0) * cosW),
        a * ((a + 1.0) - (a - 1.0) * cosW - edge), (a + 1.0) + (a - 1.0) * cosW + edge,
        side * -2.0 * ((a - 1.0) + (a + 1.0) * cosW), (a + 1.0) + (a - 1.0) * cosW - edge);
}

}  // namespace

namespace biquad {

BiquadCoefficients peaking(float gainDb, float freqHz, float q) noexcept {
    const Corner corner = cornerAt(freqHz);
    const double a = rootGain(gainDb);
    const double alpha = corner.alpha(q);
    const double b1 = -2.0 * corner.cosW;
    // The centre gets a * a, the full gain; at 0 dB a is 1, and numerator and denominator agree.
    return normalised(1.0 + alpha * a, b1, 1.0 - alpha * a, 1.0 + alpha / a, b1, 1.0 - alpha / a);
}

BiquadCoefficients lowPass(float gainDb, float freqHz, float q) noexcept {
    const Corner corner = cornerAt(freqHz);
    const double alpha = corner.alpha(q);
    const double b1 = rootGain(gainDb) * (1.0 - corner.cosW);
    return normalised(b1 / 2.0, b1, b1 / 2.0, 1.0 + alpha, -2.0 * corner.cosW, 1.0 - alpha);
}

BiquadCoefficients highPass(float gainDb, float freqHz, float q) noexcept {
    const Corner corner = cornerAt(freqHz);
    const double alpha = corner.alpha(q);
    const double b1 = rootGain(gainDb) * (1.0 + corner.cosW);
    return normalised(b1 / 2.0, -b1, b1 / 2.0, 1.0 + alpha, -2.0 * corner.cosW, 1.0 - alpha);
}

BiquadCoefficients bandPass(float gainDb, float freqHz, float q) noexcept {
    const Corner corner = cornerAt(freqHz);
    const double alpha = corner.alpha(q);
    const double b0 = rootGain(gainDb) * alpha;
    return normalised(b0, 0.0, -b0, 1.0 + alpha, -2.0 * corner.cosW, 1.0 - alpha);
}

BiquadCoefficients lowShelf(float gainDb, float freqHz, float slope) noexcept {
    return shelf(gainDb, freqHz, slope, 1.0);
}

BiquadCoefficients highShelf(float gainDb, float freqHz, float slope) noexcept {
    return shelf(gainDb, freqHz, slope, -1.0);
}

BiquadCoefficients firstOrderShelf(double dcGain, double nyquistGain, double freqHz) noexcept {
    const double turns = std::clamp(freqHz / g_sampleRate, 0.0, 0.49);
    const double half = std::numbers::pi * turns / 2.0;
    const double quarter = std::numbers::pi / 4.0;
    const double o = std::sin(half - quarter) / std::sin(half + quarter);

    const double sum = dcGain + nyquistGain;
    const double difference = dcGain - nyquistGain;
    const double spread = dcGain * dcGain + nyquistGain * nyquistGain - 2.0 * dcGain * nyquistGain;
    double p = 0.0;
    // Equal gains would divide by 0; a p of 0 then gives a flat response.
    if (spread != 0.0) {
        const double t = (nyquistGain * nyquistGain - dcGain * dcGain) / spread;
        const double root = std::sqrt(t * t - 1.0);
        // The two roots are each other's inverse, and this takes the one no larger than 1 in
        // magnitude: gains of 1 and 0.5 give t = -3 and p = -0.172, not -5.83.
        p = t <= 0.0 ? t + root : t - root;
    }
    const double l = (sum + difference * p) / 2.0;
    const double m = (difference + sum * p) / 2.0;
    // At 0 Hz the factor 1 + o cancels and at half the rate 1 - o does, so both gains hold
    // wherever the transition lies.
    return normalised(l + o * m, m + o * l, 0.0, 1.0 + p * o, p + o, 0.0);
}

}  // namespace biquad
