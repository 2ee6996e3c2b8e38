/*
 * Sweeps fastLog2 and fastExp2 against the standard library; the logarithm's tolerance grows with
 * its size, the power's is relative.
 */
#include "dsp/math/powers.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

TEST(Powers, areThoseOfTheStandardLibrary) {
    for (float x = 1e-30f; x < 1e30f; x *= 1.0173f) {
        ASSERT_NEAR(fastLog2(x), std::log2(x), 1e-6 * std::max(1.0f, std::abs(std::log2(x))));
    }
    for (float x = -126.0f; x < 126.0f; x += 0.0371f) {
        ASSERT_NEAR(fastExp2(x) / std::exp2(x), 1.0, 5e-7) << x;
    }
}
