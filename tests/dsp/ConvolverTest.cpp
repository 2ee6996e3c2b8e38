/*
 * Checks the convolver against the plain sum of products, and the replacement of a response while
 * sound is playing. One helper feeds either class block by block in place, and the state stays in
 * the filter between calls, so a signal can be cut in different ways or follow an earlier one.
 */
#include "dsp/fir/Convolver.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "dsp/fir/LiveFir.h"

namespace {

std::vector<float> noise(std::size_t count, unsigned seed) {
    std::mt19937 random(seed);
    std::vector<float> samples(count);
    // The generator yields 32 bits, so dividing by 2^31 and taking 1 away gives values from -1 to
    // 1.
    for (float& sample : samples) sample = static_cast<float>(random()) / 2147483648.0f - 1.0f;
    return samples;
}

std::vector<float> play(auto& fir, std::vector<float> signal, std::span<const int> blocks) {
    std::span<float> left(signal);
    for (std::size_t i = 0; !left.empty(); ++i) {
        // The block lengths repeat in turn, and the last block is cut to what is left.
        const auto count = std::min<std::size_t>(left.size(), blocks[i % blocks.size()]);
        fir.process(left.first(count));
        left = left.subspan(count);
    }
    return signal;
}

double convolvedAt(std::size_t i, const std::vector<float>& taps, const std::vector<float>& x) {
    double sum = 0.0;
    // The sum stops at j = i because the signal counts as silent before its start.
    for (std::size_t j = 0; j < taps.size() && j <= i; ++j) sum += double{taps[j]} * x[i - j];
    return sum;
}

}  // namespace

TEST(Convolver, equalsTheSumOfProductsHoweverTheSignalIsSplit) {
    const auto signal = noise(9000, 1);
    const std::vector<int> splits[] = {{64}, {1}, {7, 300, 1, 64}, {2048}, {256, 32}};
    // 64 and 65, like 128 and 129, lie on both sides of a power of two, where a split into
    // partitions would change.
    for (const std::size_t length : {1, 2, 64, 65, 128, 129, 192, 512, 2057}) {
        const auto taps = noise(length, 2);
        std::vector<float> first;
        for (const auto& blocks : splits) {
            SCOPED_TRACE(testing::Message() << length << " taps, blocks of " << blocks[0]);
            Convolver convolver(taps);
            const auto sound = play(convolver, signal, blocks);
            if (first.empty()) first = sound;
            // Equality is exact: the way the signal is split must not even change the rounding.
            EXPECT_EQ(sound, first);
        }
        double worst = 0.0;
        for (std::size_t i = 0; i < signal.size(); i += 3) {
            worst = std::max(worst, std::abs(first[i] - convolvedAt(i, taps, signal)));
        }
        // The allowance grows with the root of the length, as random rounding errors do; for 2057
        // taps it is 4.5e-4.
        EXPECT_LT(worst, 1e-5 * std::sqrt(length)) << length << " taps";
    }
}

TEST(LiveFir, glidesFromOneResponseToTheNext) {
    LiveFir fir;
    const std::vector<float> ones(20000, 1.0f);
    const int blocks[] = {64, 100};
    const auto meanAfter = [&](const std::vector<float>& taps) {
        // prepare() only makes the response ready; it is heard after apply().
        fir.prepare(taps);
        fir.apply();
        const auto sound = play(fir, ones, blocks);
        for (std::size_t i = 1; i < sound.size(); ++i) {
            EXPECT_NEAR(sound[i], sound[i - 1], 0.02f) << i;  // no click
        }
        return sound.back();
    };
    play(fir, ones, blocks);
    // With a constant input of 1 the output settles at the sum of the taps, 500 * 0.004 = 2.
    EXPECT_NEAR(meanAfter(std::vector<float>(500, 0.004f)), 2.0f, 1e-4f);
    EXPECT_NEAR(meanAfter({0.5f}), 0.5f, 1e-6f);
    fir.apply();  // nothing was prepared
    EXPECT_NEAR(play(fir, ones, blocks)[0], 0.5f, 1e-6f);
    // An empty response lets the sound through unchanged.
    EXPECT_NEAR(meanAfter({}), 1.0f, 1e-6f);
}
