/*
 * Compares phaseOf and sinCosOf with the standard library over a full circle in steps of a
 * twentieth of a degree, keeping the worst error of both.
 */
#include "dsp/math/polar.h"

#include <gtest/gtest.h>

TEST(Polar, agreesWithTheStandardLibrary) {
    float worst = 0.0f;
    for (int i = 0; i <= 7200; ++i) {
        const double angle = (i - 3600) * std::numbers::pi / 3600;
        for (const double size : {1e-15, 1.0, 3e10}) {
            const auto re = static_cast<float>(size * std::cos(angle));
            const auto im = static_cast<float>(size * std::sin(angle));
            worst = std::max(worst, std::abs(phaseOf(re, im) - std::atan2(im, re)));
        }
        // Far from zero a float phase is coarse, 1/64 at 40000 turns, so the expected values are
        // taken from the rounded phase too.
        for (const double turns : {0.0, 3.0, -40000.0}) {
            const auto phase = static_cast<float>(angle + turns * 2 * std::numbers::pi);
            const SinCos result = sinCosOf(phase);
            worst = std::max(worst, std::abs(result.sin - std::sin(phase)));
            worst = std::max(worst, std::abs(result.cos - std::cos(phase)));
        }
    }
    EXPECT_LT(worst, 1e-6f);
    EXPECT_EQ(phaseOf(0.0f, 0.0f), 0.0f);
}
