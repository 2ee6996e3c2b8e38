/*
 * Plays tones and extreme samples through an AudioEdge, which joins a device's rate and period to
 * the chain's own rate and block. playTone() feeds it period by period and gathers what comes out,
 * and findTone() then tells how late the tone is and how much else is heard. An edge has to be
 * prepared before it plays, and it keeps its state between calls, which the test with changing
 * periods relies on.
 */
#include "audio/io/AudioEdge.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "measure/HeapWatch.h"
#include "tone.h"

namespace {

constexpr double kToneHz = 1000.0;

/// Plays a tone through the edge in periods of the given lengths, in turn.
std::vector<float> playTone(AudioEdge& edge, int32_t rateHz, std::span<const int32_t> periods) {
    // The loop ends once a second has been heard, but its last period may reach beyond that. The
    // extra tenth, 4410 frames at 44100 Hz, leaves room even for a period of 2048.
    const std::vector<float> sound = tone(kToneHz, rateHz, 1.1);
    std::vector<float> heard;
    for (std::size_t turn = 0; heard.size() < static_cast<std::size_t>(rateHz); ++turn) {
        const int32_t frames = periods[turn % periods.size()];
        const std::span in(sound.data() + heard.size(), static_cast<std::size_t>(frames));
        // Filled with a value far beyond full scale, so that samples which playBlock() leaves
        // unwritten would spoil the tone instead of passing for silence.
        std::vector<float> left(in.size(), 9.0f);
        std::vector<float> right = left;
        // Starts after the vectors are made, so that it counts only what playBlock() itself takes
        // from the heap, which must be nothing on an audio thread.
        const HeapWatch heap;
        edge.playBlock({{in.data(), in.data()}, {left.data(), right.data()}, frames});
        EXPECT_EQ(heap.uses(), 0);
        EXPECT_EQ(left, right);
        heard.insert(heard.end(), left.begin(), left.end());
    }
    return heard;
}

TEST(AudioEdge, theBlockIsTheLargestThatFits) {
    const std::tuple<int32_t, int32_t, int32_t, int32_t> kCases[] = {
        // device Hz, frames, our Hz, block
        {44100, 64, 44100, 64},   {44100, 1024, 44100, 256}, {48000, 64, 44100, 32},
        {48000, 256, 44100, 128}, {48000, 16, 44100, 32},    {96000, 256, 44100, 64},
        {44100, 441, 44100, 256}, {44100, 128, 32000, 64},
    };
    // The period is first converted to our rate and then rounded down to a power of two: 256
    // frames at 48000 Hz are 235.2 at 44100 Hz, so 128. The result stays within 32 and 256: 16
    // frames become 14.7 but give 32, and 1024 give 256.
    for (const auto& [rate, frames, ours, block] : kCases) {
        EXPECT_EQ(blockFramesFor({rate, frames}, ours), block) << rate << " " << frames;
    }
}

/// Whole, at the same pitch, and no later than one block and 1 ms where the rates differ.
TEST(AudioEdge, keepsTheToneAndAddsLittleDelay) {
    for (const int32_t ours : {44100, 32000}) {
        for (const DeviceFormat device : {DeviceFormat{44100, 64},
                                          {44100, 256},
                                          {48000, 64},
                                          {48000, 256},
                                          {44100, 96},
                                          {44100, 441},
                                          {48000, 16},
                                          {96000, 128},
                                          {88200, 1024},
                                          {192000, 32}}) {
            SCOPED_TRACE(testing::Message() << device.rateHz << " Hz, " << device.frames
                                            << " frames, chain at " << ours);
            QKAudioIORenderer renderer;
            AudioEdge edge(renderer);
            ASSERT_TRUE(edge.prepare(device, ours));
            const std::vector<float> heard = playTone(edge, device.rateHz, {&device.frames, 1});
            const auto [late, restDb] = findTone(heard, kToneHz, device.rateHz);
            EXPECT_LT(restDb, -75.0);

            // The phase tells the delay but for whole waves; the first sound tells those.
            const auto first =
                std::ranges::find_if(heard, [](float x) { return std::abs(x) > 0.05f; });
            const double about = static_cast<double>(first - heard.begin()) / device.rateHz;
            // At 1000 Hz a wave lasts 1 ms. If the phase says 0.3 ms and the first sound comes at
            // about 2.4 ms, then 2.1 rounds to 2 waves, and the delay is 2.3 ms.
            const double waves = std::round((about - late) * kToneHz);
            const double delay = late + waves / kToneHz;
            // No delay is allowed where the rates agree and whole blocks fill the period. With 96
            // frames and blocks of 64 some sound has to wait, so one block is allowed, 64/44100 s
            // or about 1.5 ms.
            const double limit = device.rateHz == ours && device.frames % edge.blockFrames() == 0
                                     ? 0.0
                                     : static_cast<double>(edge.blockFrames()) / ours;
            EXPECT_LE(delay, limit + (device.rateHz == ours ? 1e-6 : 0.001));
        }
    }
}

TEST(AudioEdge, recoversWhenTheServerChangesItsPeriod) {
    for (const int32_t rate : {44100, 48000}) {
        QKAudioIORenderer renderer;
        AudioEdge edge(renderer);
        ASSERT_TRUE(edge.prepare({rate, 256}, 44100));
        playTone(edge, rate, std::array{256});
        // Shorter, uneven, longer than prepared for, and a single frame. What is heard meanwhile
        // may be disturbed, so the tone is judged only in the next call, when the period is steady
        // again.
        playTone(edge, rate, std::array{64, 100, 2048, 1});
        const std::vector<float> heard = playTone(edge, rate, std::array{64});
        EXPECT_LT(findTone(heard, kToneHz, rate).restDb, -80.0) << rate;
    }
}

TEST(AudioEdge, letsNothingBeyondFullScaleOut) {
    for (const int deviceHz : {44100, 48000}) {
        QKAudioIORenderer renderer;
        AudioEdge edge(renderer);
        ASSERT_TRUE(edge.prepare({deviceHz, 1024}, 44100));
        std::vector<float> in(1024, 8.0f), left(1024), right(1024);
        in[300] = NAN;
        in[400] = -INFINITY;
        edge.playBlock({{in.data(), in.data()}, {left.data(), right.data()}, 1024});
        // A NaN fails this comparison too, so the check also proves that none gets out.
        EXPECT_TRUE(std::ranges::all_of(right, [](float one) { return std::abs(one) <= 1.0f; }));
        // The last sample is back at full scale, so the NaN and the infinity before it have left
        // nothing behind in the edge.
        EXPECT_EQ(left.back(), 1.0f);
    }
}

}  // namespace
