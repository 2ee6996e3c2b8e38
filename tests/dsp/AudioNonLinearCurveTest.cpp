/*
 * Checks the waveshaping curves of tubes and diodes one input value at a time. Each test sets up a
 * curve, sends a constant through one of the three process methods, and compares the result with
 * known values, including inputs beyond the range where the curve is followed.
 */
#include "dsp/amp/AudioNonLinearCurve.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

namespace {

using Process = void (AudioNonLinearCurve::*)(const float*, float*, int32_t) const noexcept;

// Works in place, and compares the first sample with the last, so the vector path and the path for
// leftover samples must agree to the bit.
float at(const AudioNonLinearCurve& curve, Process process, float x) {
    std::array<float, 9> sound;  // one more than fits into vector lanes
    sound.fill(x);
    (curve.*process)(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
    EXPECT_EQ(sound.front(), sound.back());
    return sound.back();
}

}  // namespace

TEST(AudioNonLinearCurve, aTriodeInvertsAndFlattens) {
    constexpr Process kProcess = &AudioNonLinearCurve::processPolynomial;
    AudioNonLinearCurve curve;
    curve.setPreampTube(0);
    EXPECT_EQ(at(curve, kProcess, 0.0f), 0.0f);
    EXPECT_NEAR(at(curve, kProcess, 0.9f), -1.4799f, 1e-4f);
    // Both inputs lie beyond the clipping point, so they give the very same value.
    EXPECT_EQ(at(curve, kProcess, 0.9f), at(curve, kProcess, 50.0f));

    // The operating point shifts the input, so silence no longer gives zero until recenter() takes
    // the resting output away.
    curve.setOperatingPoint(0.2f);
    EXPECT_GT(std::abs(at(curve, kProcess, 0.0f)), 0.1f);
    curve.recenter();
    EXPECT_NEAR(at(curve, kProcess, 0.0f), 0.0f, 1e-7f);
    // The gain must scale the sound but not the operating point; scaling both would move the rest
    // from 0.2 to 0.6 and bring an offset back.
    curve.setInputGain(3.0f);
    EXPECT_NEAR(at(curve, kProcess, 0.0f), 0.0f, 1e-7f);
}

TEST(AudioNonLinearCurve, aPowerTubeClipsWhereItsRowSays) {
    constexpr Process kProcess = &AudioNonLinearCurve::processRational;
    AudioNonLinearCurve curve;
    curve.setInputGain(89.12509f);
    curve.setOperatingPoint(0.205f);
    curve.setPowerTube(1);
    // The row's quotient at its clipping point 1, about -1. An input of 0.0090 reaches 89.125 *
    // 0.0090 + 0.205 = 1.007 and clips, while 0.0085 reaches only 0.963.
    const float clipped = (0.49206388f - 2.206259f) / (1.0f - 0.6478665f + 1.3620616f);
    EXPECT_NEAR(at(curve, kProcess, 0.0090f), clipped, 1e-6f);
    EXPECT_EQ(at(curve, kProcess, 0.0090f), at(curve, kProcess, 1.0f));
    EXPECT_GT(std::abs(at(curve, kProcess, 0.0085f) - clipped), 1e-3f);
}

// The curve's pole lies at 3.156.
TEST(AudioNonLinearCurve, diodesStandAnyInput) {
    constexpr Process kProcess = &AudioNonLinearCurve::processSymmetricRational;
    AudioNonLinearCurve curve;
    curve.setSymmetricRationalCurve(2.0f, 1.0f, 0.0f, 0.5f, -0.14147711f, 0.0011872788f, 0.2602066f,
                                    -0.0825595f);
    constexpr std::pair<float, float> kKnown[] = {
        {0.01f, 1.32f}, {0.1f, 1.84f}, {0.5f, 1.94f}, {1.0f, 2.00f}, {2.0f, 2.27f}};
    // The input gain is 2, so half the magnitude goes in.
    for (const auto& [magnitude, expected] : kKnown) {
        EXPECT_NEAR(at(curve, kProcess, magnitude / 2.0f), expected, 0.006f);
        EXPECT_EQ(at(curve, kProcess, -magnitude / 2.0f), -at(curve, kProcess, magnitude / 2.0f));
    }
    const float highest = at(curve, kProcess, 1.25f);
    EXPECT_NEAR(highest, 2.70f, 0.02f);
    // 1.578 doubles to 3.156, right on the pole, and 1.6 lands behind it. Infinity would give NaN
    // if the input were not limited first.
    for (const float hot : {1.578f, 1.6f, 100.0f, std::numeric_limits<float>::infinity()}) {
        EXPECT_NEAR(at(curve, kProcess, hot), highest, 0.02f);
    }
}
