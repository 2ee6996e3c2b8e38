/*
 * Checks the design of FIR filters from points of a magnitude curve, and their conversion to
 * minimum phase. The designs are compared with scipy's, the conversion with a polynomial whose
 * roots are known. Frequencies run from 0 to 1, where 1 is half the sample rate. Both conversions
 * work in place on the taps they are given.
 */
#include "dsp/fir/firDesign.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "support/numpy.h"

TEST(FirFromMagnitude, comesNearScipysDesign) {
    struct Case {
        std::vector<float> frequencies, magnitudes;
        std::size_t taps;
        double error;
    };
    // clang-format off
    const Case cases[] = {
        {{0, 1},           {1, 1},          65,   1e-6},
        {{0, .25, .5, 1},  {1, 2, .5, 0},   64,   2e-3},
        {{0, .1, 1},       {0, 1, 1},       65,   2e-3},
        {{0, .5, .5, 1},   {1, 1, 0, 0},    256,  3e-2},  // how steep a step is differs by intent
        {{0, .25, 1},      {.5, 2, 0},      2048, 1e-3},
    };
    // clang-format on
    const auto expected = numpy(
        "np.concatenate(["
        "sg.firwin2(65, [0, 1], [1, 1], nfreqs=513),"
        "sg.firwin2(64, [0, .25, .5, 1], [1, 2, .5, 0], nfreqs=513),"
        "sg.firwin2(65, [0, .1, 1], [0, 1, 1], nfreqs=513),"
        "sg.firwin2(256, [0, .5, .52, 1], [1, 1, 0, 0], nfreqs=513),"
        "sg.firwin2(2048, [0, .25, 1], [.5, 2, 0], nfreqs=2049)])");
    // One iterator runs through the joined results of all cases, so the cases must keep the order
    // and the tap counts of the expression above.
    auto scipys = expected.begin();
    for (const Case& c : cases) {
        std::vector<float> taps(c.taps);
        FirFromMagnitude().design(c.frequencies, c.magnitudes, taps);
        double worst = 0.0;
        for (const float tap : taps) worst = std::max(worst, std::abs(tap - *scipys++));
        EXPECT_LT(worst, c.error) << c.taps << " taps from " << c.frequencies.size() << " points";
    }
}

TEST(FirFromMagnitude, standsPointsThatAreNoResponse) {
    std::vector<float> taps(64);
    const float steps[] = {0, 0, 0, 1, 1, 1};  // at both ends
    // Out of order, outside 0 to 1 and with a NaN among them.
    const float unsorted[] = {7, 0.9f, -3, 0.2f, NAN, 0.1f};
    const float ones[] = {1, 1, 1, 1, 1, 1};
    for (const auto& frequencies : {steps, unsorted}) {
        FirFromMagnitude().design({frequencies, 6}, ones, taps);
        // A NaN tap fails too, since it compares as false.
        for (const float tap : taps) EXPECT_TRUE(std::abs(tap) < 2.0f);
    }
}

// Against the polynomial whose outer roots are mirrored into the unit circle.
TEST(MinimumPhase, mirrorsTheRoots) {
    const std::string kept = ".5, .9j, -.9j, ";
    auto taps = numpy("np.real(np.poly([" + kept + "1.6, 1.5, 1.2+.8j, 1.2-.8j]))");
    // Mirroring a root divides the gain by its distance from 0, so the product of the distances is
    // put back. For the pair 1.2+-.8j that is 1.44 + 0.64 = 2.08.
    const std::string mirrored =
        "np.real(np.poly([" + kept + "1/1.6, 1/1.5, 1/(1.2+.8j), 1/(1.2-.8j)]))*1.6*1.5*2.08";
    const auto expected = numpy(mirrored);
    const double delay = numpy("sg.group_delay((" + mirrored + ", 1), [1e-3])[1]")[0];
    // The eight taps are padded with zeros; the result is again compared over the first eight.
    taps.resize(512);
    double groupDelay = 0.0;
    MinimumPhase(taps, 2, true, &groupDelay);
    for (std::size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(taps[i], expected[i], 1e-9) << i;
    EXPECT_NEAR(groupDelay, delay, 1e-3);
}

TEST(MinimumPhase, isMadeOfLateResponsesOnly) {
    std::vector<float> linear(2048);
    FirFromMagnitude().design(std::vector<float>{0, 0.3f, 1}, std::vector<float>{1, 1, 0.1f},
                              linear);
    EXPECT_TRUE(lateEnergyToMinimumPhase(linear));
    // The peak has moved from the middle, near 1024, to the very start.
    EXPECT_LT(std::max_element(linear.begin(), linear.end()) - linear.begin(), 4);
    // A response that is already early is left as it is, and so is one of three taps.
    EXPECT_FALSE(lateEnergyToMinimumPhase(linear));
    EXPECT_FALSE(lateEnergyToMinimumPhase(std::span(linear).first(3)));
}
