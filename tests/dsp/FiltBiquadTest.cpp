/*
 * Compares biquad filters with the analogue curves they are designed from, then tests how they
 * behave when redesigned, reset, set to nonsense or tuned very low. Responses are measured by
 * filtering an impulse and taking the gain of what comes out, so design and processing are tested
 * together. The designs depend on the global g_sampleRate, which must be set before a filter is
 * designed.
 */
#include "dsp/filters/FiltBiquad.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <limits>
#include <numbers>
#include <random>
#include <vector>

#include "response.h"

namespace {

using Complex = std::complex<double>;
using Design = void (FiltBiquad::*)(float, float, float) noexcept;
/// The Audio EQ Cookbook's analogue prototype; s is 1j at the corner, d is 1/Q.
using Prototype = Complex (*)(Complex s, double a, double d);

// Pairs a design method with the curve it must follow. For a shelf the third setting of the design
// is a slope, for the others a Q, and isShelf decides how it is turned into d.
struct Shape {
    const char* name;
    Design design;
    Prototype prototype;
    bool isShelf;
};

// clang-format off
const Shape kShapes[] = {
    {"low-pass",   &FiltBiquad::designLowPass,
     [](Complex s, double a, double d) { return a / (s * s + s * d + 1.0); }, false},
    {"high-pass",  &FiltBiquad::designHighPass,
     [](Complex s, double a, double d) { return a * s * s / (s * s + s * d + 1.0); }, false},
    {"band-pass",  &FiltBiquad::designBandPass,
     [](Complex s, double a, double d) { return a * s * d / (s * s + s * d + 1.0); }, false},
    {"peak",       &FiltBiquad::designPeaking,
     [](Complex s, double a, double d) { return (s * s + s * d * a + 1.0) / (s * s + s * d / a + 1.0); }, false},
    {"low shelf",  &FiltBiquad::designLowShelf,
     [](Complex s, double a, double d) {
         // At s = 0 this gives a * a and far above the corner 1, so the shelf reaches its full
         // gain only as the square of a.
         const double r = std::sqrt(a) * d;
         return a * (s * s + r * s + a) / (a * s * s + r * s + 1.0); }, true},
    {"high shelf", &FiltBiquad::designHighShelf,
     [](Complex s, double a, double d) {
         // The mirror image: 1 at s = 0 and a * a far above the corner.
         const double r = std::sqrt(a) * d;
         return a * (a * s * s + r * s + 1.0) / (s * s + r * s + a); }, true},
};
// clang-format on

std::vector<float> impulseResponse(FiltBiquad filter, bool precise) {
    // The filter came in by value, so the caller's keeps its state and can be measured again in
    // the other mode. The length lets the lowest corner tested, 100 Hz, ring out before the gain
    // is taken.
    std::vector<float> sound(1 << 15);
    sound[0] = 1.0f;
    for (std::size_t done = 0; done < sound.size(); done += 64) {
        float* const block = sound.data() + done;
        if (precise) {  // together with its form for single samples
            filter.processPrecise(block, block, 50);
            // The last 14 samples of each 64 go one by one, so the two precise forms must hand the
            // same history to each other.
            for (int i = 50; i < 64; ++i) block[i] = filter.processSample(block[i]);
        } else {
            filter.process(block, block, 64);
        }
    }
    return sound;
}

std::vector<float> noise(int frames) {
    // The seed is fixed, so a failure can be repeated.
    std::minstd_rand random(7);
    std::uniform_real_distribution<float> spread(-1.0f, 1.0f);
    std::vector<float> sound(static_cast<std::size_t>(frames));
    for (float& sample : sound) sample = spread(random);
    return sound;
}

class FiltBiquadTest : public testing::Test {
    // Some tests change the global rate; later ones count on 44100.
    void TearDown() override { g_sampleRate = 44100.0f; }
};

}  // namespace

TEST_F(FiltBiquadTest, everyShapeFollowsTheCookbook) {
    struct Setting {
        float gainDb, freqHz, qOrSlope;
    };
    constexpr Setting kSettings[] = {{6, 100, 0.7f}, {-9, 1000, 4}, {12, 8000, 1.5f}};
    for (const float rate : {32000.0f, 44100.0f, 48000.0f, 96000.0f}) {
        g_sampleRate = rate;
        for (const Shape& shape : kShapes) {
            for (const auto& [gainDb, freqHz, q] : kSettings) {
                FiltBiquad filter;
                (filter.*shape.design)(gainDb, freqHz, q);
                // Half the decibels, since peaks and shelves reach a * a: 6 dB gives a = 1.41 and
                // a gain of 2.0. The three pass shapes are scaled by a alone, so the same setting
                // raises them by 3 dB.
                const double a = std::pow(10.0, gainDb / 40.0);
                // The cookbook's formula for a shelf slope, with the slope given as q / 4. At q =
                // 4 the first term vanishes and d is the square root of 2, whatever the gain.
                const double d =
                    shape.isShelf ? std::sqrt((a + 1.0 / a) * (4.0 / q - 1.0) + 2.0) : 1.0 / q;
                // The bilinear transform bends the frequency axis by this tangent. Dividing by the
                // corner's own value puts s at exactly 1j there.
                const auto warped = [&](double hz) {
                    return std::tan(std::numbers::pi * hz / rate);
                };
                for (const bool precise : {false, true}) {
                    const auto response = impulseResponse(filter, precise);
                    // The highest stays below 16000 Hz, half of the lowest rate.
                    for (const double hz : {30.0, 100.0, 700.0, 1000.0, 5000.0, 8000.0, 15000.0}) {
                        const Complex s(0.0, warped(hz) / warped(freqHz));
                        const double expected = std::abs(shape.prototype(s, a, d));
                        EXPECT_NEAR(gainAt(response, hz, rate), expected, 0.001 * expected + 1e-5)
                            << shape.name << ' ' << gainDb << " dB at " << freqHz
                            << " Hz, heard at " << hz << " Hz of " << rate;
                    }
                }
            }
        }
    }
}

TEST_F(FiltBiquadTest, firstOrderShelfJoinsItsTwoGains) {
    for (const auto& [low, high] : {std::pair{0.25, 2.0}, {3.0, 0.5}, {1.0, 1.0}}) {
        FiltBiquad filter;
        // The gains are plain factors here, not decibels: the first holds at 0 Hz, the second at
        // half the rate.
        filter.designFirstOrderShelf(low, high, 1000.0);
        const auto response = impulseResponse(filter, false);
        EXPECT_NEAR(gainAt(response, 0.0, 44100.0), low, 1e-3);
        EXPECT_NEAR(gainAt(response, 22050.0, 44100.0), high, 1e-3);
    }
}

TEST_F(FiltBiquadTest, aNewDesignTakesOverWithoutAClick) {
    FiltBiquad filter;
    for (const float gainDb : {0.0f, 12.0f, -12.0f, 3.0f}) {
        filter.designHighShelf(gainDb, 1000.0f, 4.0f);  // which leaves alone what stands still
        std::vector<float> sound(63, 1.0f);
        filter.process(sound.data(), sound.data(), static_cast<int>(sound.size()));
        // The first block starts from silence and only fills the history with the standing 1.0;
        // the later designs must take that history over.
        if (gainDb == 0.0f) continue;
        for (const float y : sound) EXPECT_NEAR(y, 1.0f, 1e-4f) << gainDb << " dB";
    }
}

TEST_F(FiltBiquadTest, isAsNewAfterAReset) {
    const auto input = noise(200);
    std::vector<float> output(input.size());
    for (const auto run : {&FiltBiquad::process, &FiltBiquad::processPrecise}) {
        FiltBiquad filter;
        filter.designLowPass(0.0f, 100.0f, 5.0f);
        (filter.*run)(input.data(), output.data(), 200);
        // Shows that the filter did change the sound, without which the equality after the reset
        // would prove nothing.
        EXPECT_NE(output, input);
        filter.resetToUnity();
        (filter.*run)(input.data(), output.data(), 200);
        // Exact equality needs both neutral coefficients and an empty history; a trace of the
        // first run would show in the first samples.
        EXPECT_EQ(output, input);
    }
}

TEST_F(FiltBiquadTest, noSettingMakesItRunAway) {
    constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
    constexpr float kEndless = std::numeric_limits<float>::infinity();
    const auto input = noise(44100);
    std::vector<float> output(input.size());
    for (const Shape& shape : kShapes) {
        for (const float gainDb : {0.0f, 20.0f, -20.0f, kNone, kEndless}) {
            // Half the rate, 22050 Hz, is where the tangent of the design has its pole; the others
            // lie below, far above or nowhere.
            for (const float freqHz : {-1.0f, 0.0f, 1.0f, 22050.0f, 1e9f, kNone}) {
                for (const float q : {-1.0f, 0.0f, 0.7f, 20.0f, kNone}) {
                    // A new filter for each setting, so that the history of one cannot spoil the
                    // next.
                    FiltBiquad filter;
                    (filter.*shape.design)(gainDb, freqHz, q);
                    filter.process(input.data(), output.data(), static_cast<int>(input.size()));
                    float loudest = 0.0f;
                    for (const float y : output) loudest = std::max(loudest, std::abs(y));
                    EXPECT_TRUE(loudest < 1000.0f)
                        << shape.name << ' ' << gainDb << " dB, " << freqHz << " Hz, Q " << q;
                }
            }
        }
    }
}

// Twice the rate, as within an amplifier: the plain recursion in single precision is 59 dB down.
TEST_F(FiltBiquadTest, aLowFilterAddsNoNoise) {
    g_sampleRate = 88200.0f;
    const auto input = noise(88200);
    std::vector<float> output(input.size());
    FiltBiquad filter;
    // At 20 Hz the poles lie only about 0.0014 from z = 1, where rounding errors in the recursion
    // are greatly magnified.
    filter.designHighPass(0.0f, 20.0f, 0.7f);
    filter.process(input.data(), output.data(), static_cast<int>(input.size()));
    const auto& [b0, b1, b2, a1, a2] = filter.coefficients();
    double x1 = 0.0, x2 = 0.0, y1 = 0.0, y2 = 0.0, error = 0.0, power = 0.0;
    for (std::size_t i = 0; i < input.size(); ++i) {
        // The same coefficients in a plain double precision recursion, so the difference that
        // remains comes from the filter's arithmetic and not from its design.
        const double y = b0 * input[i] + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = std::exchange(x1, input[i]);
        y2 = std::exchange(y1, y);
        error += (y - output[i]) * (y - output[i]);
        power += y * y;
    }
    // An error of a millionth of the signal's level.
    EXPECT_LT(decibels(std::sqrt(error / power)), -120.0);
}
