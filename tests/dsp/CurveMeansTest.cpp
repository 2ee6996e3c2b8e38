/*
 * Checks the functions that give the mean of a clipping curve over the way from one sample to the
 * next. Each case pairs such a function with the same curve written in double precision, whose
 * mean is found by numerical integration. One test compares the two over steps of very different
 * size; the other feeds extreme values and only asks that the result stays bounded. Both run
 * through the same list of tubes, diodes and other clippers.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <random>

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/amp/clippers.h"
#include "dsp/amp/tubes.h"

namespace {

using Curve = std::function<double(double)>;

/// The mean of a curve from a to b, by Simpson's rule in ever smaller parts.
double integrated(const Curve& curve, double a, double b, int depth = 0) {
    const double middle = 0.5 * (a + b), ends = curve(a) + curve(b), atMiddle = curve(middle);
    const double quarters = curve(0.5 * (a + middle)) + curve(0.5 * (middle + b));
    // Simpson's rule, first over the whole and then over both halves. The factor b - a is left out
    // because a mean is wanted, so a == b simply gives curve(a).
    const double coarse = (ends + 4.0 * atMiddle) / 6.0;
    const double fine = (ends + 4.0 * quarters + 2.0 * atMiddle) / 12.0;
    // The first nine levels always split, into 512 parts, so that two estimates which agree by
    // chance cannot hide a kink. The limit of 40 ends the recursion where the curve never gets
    // smooth enough.
    if (depth > 8 && (std::abs(fine - coarse) < 1e-9 || depth > 40)) return fine;
    return 0.5 *
           (integrated(curve, a, middle, depth + 1) + integrated(curve, middle, b, depth + 1));
}

double quotient(double x, double c0, double c1, double c2, double d0, double d1, double d2) {
    return (c0 + x * (c1 + x * c2)) / (d0 + x * (d1 + x * d2));
}

// `curve` takes the sample as it enters, so gain and operating point are part of it. `average`
// handles exactly one sample: the 1 appended in the lambdas below is the count.
struct Case {
    std::string name;
    double widest;  // of the samples
    Curve curve;
    std::function<void(const float* from, const float* to, float* out)> average;
};

std::vector<Case> tubes() {
    std::vector<Case> cases;
    for (const PreampTube& tube : kPreampTubes) {
        // The cases outlive this loop, but tube and c refer to the table itself and not to a copy,
        // so lambdas may keep them by reference.
        const auto& c = tube.c;
        AudioNonLinearCurve curve;
        // An input gain of 2 and an operating point of 0.1 match at(2 * x + 0.1f) below; at(0.1f)
        // is taken off there because the curve rests at zero.
        curve.setPolynomialCurve(2, 1, 0.1f, tube.clipLow, tube.clipHigh, c[0], c[1], c[2], c[3],
                                 c[4]);
        const auto at = [&tube, &c](double x) {
            const double t = std::clamp<double>(x, tube.clipLow, tube.clipHigh);
            return c[0] + t * (c[1] + t * (c[2] + t * (c[3] + t * c[4])));
        };
        cases.push_back({tube.name, 1, [=](double x) { return at(2 * x + 0.1f) - at(0.1f); },
                         [=](auto... block) { curve.averagePolynomial(block..., 1); }});
    }
    for (const PowerTube& tube : kPowerTubes) {
        AudioNonLinearCurve curve;
        // The index comes from the distance to the start of the table, which works only while tube
        // is a reference into it.
        curve.setPowerTube(static_cast<int32_t>(&tube - kPowerTubes));
        const auto at = [&tube](double x) {
            const double t = std::clamp<double>(x, tube.clipLow, tube.clipHigh);
            return quotient(t, tube.c0, tube.c1, 0, 1, tube.d1, tube.d2);
        };
        cases.push_back(
            {tube.name, 2, at, [=](auto... block) { curve.averageRational(block..., 1); }});
    }
    return cases;
}

std::vector<Case> clippers() {
    std::vector<Case> cases;
    // The order is n1, n2, d0, d1, d2. The last row has no squares: it is 0.8 * x / (0.1 + x), a
    // case that a formula for true quadratics would not cover.
    constexpr float kDiodes[][5] = {{0.5f, -0.14147711f, 0.0011872788f, 0.2602066f, -0.0825595f},
                                    {2.586685f, -0.7319134f, 0.012284464f, 2.69229f, -0.8542217f},
                                    {0.8f, 0, 0.1f, 1, 0}};
    for (const auto& [n1, n2, d0, d1, d2] : kDiodes) {
        AudioNonLinearCurve curve;
        curve.setSymmetricRationalCurve(1, 1, 0, n1, n2, d0, d1, d2);
        const auto at = [=](double x) {
            // Only the positive half is computed; the sign is put back afterwards, which makes the
            // curve odd.
            return std::copysign(quotient(std::abs(x), 0, n1, n2, d0, d1, d2), x);
        };
        cases.push_back({"diodes " + std::to_string(d0), 1, at,
                         [=](auto... block) { curve.averageSymmetricRational(block..., 1); }});
    }
    const auto round = [](double x) {
        // The ceiling takes the sign of x, so share is never negative. For x = 0.6 it is 1, and
        // the result is 0.6 * (1 - 1/3) = 0.4.
        const double ceiling = x >= 0 ? 0.6 : -1.5, share = x / ceiling;
        return ceiling * (1 - 1 / (1 + share + share * share));
    };
    const auto transistors = [](double x) {
        // Outside these limits the curve is flat. The constant taken off the positive half joins
        // the two at zero: 0.02524 - 0.01046 equals the 0.01478 of the negative half.
        const double t = std::clamp(x, -0.384, 0.32);
        return t < 0 ? quotient(t, 0.0019958173, 0.13065125, 0.014036515, 0.13508347, 0.2027096, 1)
                     : quotient(t, 0.00053892646, 0.010609055, 0.16036814, 0.021353107,
                                -0.064329445, 1) -
                           0.010464087;
    };
    const auto knee = [](double x) {
        // Straight up to 0.9, then bending towards 0.9 + 0.708 / 5 = 1.04. For x = 1.9 over is 1,
        // which gives 0.9 + 0.708 / 6 = 1.018.
        const double over = std::max(0.0, std::abs(x) - 0.9);
        return std::copysign(std::min(std::abs(x), 0.9) + 0.70794576 * over / (1 + 5 * over), x);
    };
    cases.push_back({"round", 1, round, [](auto... way) { clipRound(way..., 1, 0.6f, 1.5f); }});
    cases.push_back(
        {"transistors", 0.5, transistors, [](auto... way) { clipByTransistors(way..., 1); }});
    cases.push_back({"knee", 2, knee, [](auto... way) { clipAtKnee(way..., 1); }});
    return cases;
}

std::vector<Case> allCurves() {
    std::vector<Case> cases = tubes();
    std::ranges::move(clippers(), std::back_inserter(cases));
    return cases;
}

}  // namespace

// From steps of a ten-millionth, where a difference of antiderivatives has no digits left, to those
// across the whole curve.
TEST(CurveMeans, areTheIntegralsOfTheCurves) {
    std::minstd_rand random(5);
    // The exponent is drawn evenly, so steps near 1e-7 come as often as steps near 1; the largest
    // is about 1.6.
    std::uniform_real_distribution<double> anywhere(-1.0, 1.0), decades(-7.0, 0.2);
    for (const Case& each : allCurves()) {
        for (int i = 0; i < 1000; ++i) {
            const double start = each.widest * anywhere(random);
            // The step heads towards zero, so larger ones cross the rest point, where several
            // curves change from one half to the other.
            const double step = std::pow(10.0, decades(random)) * (start < 0.0 ? 1.0 : -1.0);
            // The reference integrates between these rounded values, since for the smallest steps
            // the rounding is as large as the step itself.
            const auto from = static_cast<float>(start), to = static_cast<float>(start + step);
            float out;
            each.average(&from, &to, &out);
            ASSERT_NEAR(out, integrated(each.curve, from, to), 3e-6)
                << each.name << " from " << from << " to " << to;
        }
    }
}

TEST(CurveMeans, standAnyInput) {
    constexpr float kInfinity = std::numeric_limits<float>::infinity();
    // 1e-42 and 1e-38 are subnormal floats. Every value is also paired with itself, which makes a
    // way of length zero.
    constexpr float kInputs[] = {0.0f,  1e-42f, -1e-42f,   1e-38f,     -3e-38f, 0.3f,
                                 -0.3f, -1e30f, kInfinity, -kInfinity, NAN};
    for (const Case& each : allCurves()) {
        for (const float from : kInputs) {
            for (const float to : kInputs) {
                float out;
                each.average(&from, &to, &out);
                // A comparison with NaN is false, so this line also fails when the result is NaN.
                EXPECT_LT(std::abs(out), 4.0f) << each.name << " from " << from << " to " << to;
            }
        }
    }
}
