/*
 * Feeds rising lines to the resampler, since linear interpolation must give back a line and any
 * lost or doubled sample shows as a step. The resampler carries its position and last sample from
 * call to call, so most tests use several blocks. AudioUpDn, which repeats samples by a whole
 * factor, is tested for a round trip.
 */
#include "dsp/resampling/LinearResampler.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

#include "dsp/resampling/AudioUpDn.h"

namespace {

std::vector<float> ramp(int samples) {
    // Position p holds the value 1 + p, so an output value tells where it was read.
    std::vector<float> line(static_cast<std::size_t>(samples));
    std::iota(line.begin(), line.end(), 1.0f);
    return line;
}

std::vector<float> converted(std::span<const float> input, float ratio, std::size_t block,
                             std::size_t room = 1000) {
    LinearResampler resampler;
    resampler.setParameter(LinearResampler::Ratio, ratio);
    std::vector<float> all;
    for (; !input.empty(); input = input.subspan(std::min(block, input.size()))) {
        std::vector<float> part(room);
        // The buffer is offered at full size, then cut to the number of samples written.
        part.resize(resampler.process(input.first(std::min(block, input.size())), part));
        all.insert(all.end(), part.begin(), part.end());
    }
    return all;
}

}  // namespace

// A straight line stays one, without a gap or a step where the blocks meet.
TEST(LinearResampler, carriesOnFromBlockToBlock) {
    const auto input = ramp(200);
    for (const float ratio : {0.23f, 0.5f, 1.0f, 1.0884f, 2.0f, 3.7f}) {
        for (const std::size_t block : {1u, 3u, 64u, 200u}) {
            const auto output = converted(input, ratio, block);
            // 200 samples span 199 steps, so a ratio of 2 gives about 398 samples: 1, 1.5, 2 and
            // so on.
            ASSERT_NEAR(static_cast<double>(output.size()), 199.0 * ratio, 1.0) << ratio;
            for (std::size_t i = 0; i < output.size(); ++i) {
                ASSERT_NEAR(output[i], 1.0 + i / static_cast<double>(ratio), 1e-3) << ratio;
            }
        }
    }
}

TEST(LinearResampler, neverWritesBeyondTheRoomGiven) {
    LinearResampler resampler;
    resampler.setParameter(LinearResampler::Ratio, 4.0f);
    const auto input = ramp(20);
    std::vector<float> output(10, -1.0f);
    // Ten samples at ratio 4 would need far more than 5 places; the surplus is dropped, not kept
    // for the next call.
    EXPECT_EQ(resampler.process(std::span(input).first(10), std::span(output).first(5)), 5);
    EXPECT_EQ(output[5], -1.0f);
    resampler.process(std::span(input).last(10), output);
    EXPECT_EQ(output[0], 10.0f);  // the time went on
    EXPECT_EQ(resampler.process({}, output), 0);
    resampler.setParameter(LinearResampler::Ratio, 0.0f);
    // A ratio of 0 is not taken up: two samples still give eight, four for each.
    EXPECT_EQ(resampler.process(std::span(input).first(2), output), 8);
}

TEST(LinearResampler, fitsABlockIntoAnother) {
    const auto input = ramp(64);
    for (const int frames : {16, 32, 64, 128}) {
        LinearResampler resampler;
        std::vector<float> output(static_cast<std::size_t>(frames));
        resampler.resampleBlock(input, output);
        // The second call overwrites the first, whose last sample is where the new block begins.
        resampler.resampleBlock(input, output);
        // The block before ended with 64; then the line from 1 to 64.
        const float step = 64.0f / frames;
        for (int i = 0; i < frames; ++i) {
            // The last output falls on the last input. With 128 frames the first lies at -0.5,
            // halfway from the old 64 to the new 1, and must be 32.5.
            const float position = step * (i + 1) - 1.0f;
            if (position >= 0.0f) {
                EXPECT_NEAR(output[i], 1.0f + position, 1e-3f) << i << " of " << frames;
            } else {
                EXPECT_NEAR(output[i], 64.0f * -position + 1.0f + position, 1e-2f);
            }
        }
    }
}

TEST(AudioUpDn, comesBackUnchanged) {
    const auto input = ramp(10);
    std::vector<float> raised(30), back(10);
    AudioUpDn::upSample(input.data(), raised.data(), 3, 10);
    // Index 5 is the last of the three copies of the second sample; interpolation would have given
    // more than 2.
    EXPECT_EQ(raised[5], 2.0f);
    EXPECT_EQ(raised[6], 3.0f);
    AudioUpDn::downSample(raised.data(), back.data(), 3, 10);
    EXPECT_EQ(back, input);
}
