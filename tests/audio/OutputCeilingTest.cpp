/*
 * Checks the two guards against too loud a sound: OutputCeiling, which turns both channels down
 * together above 18 dB, and AudioEdge, which keeps the samples for the device within full scale.
 * Notes, single peaks and values that aren't numbers are sent through in blocks, and the result is
 * compared sample by sample.
 */
#include "audio/render/OutputCeiling.h"

#include <gtest/gtest.h>

#include <array>

#include "audio/io/AudioEdge.h"
#include "tone.h"

namespace {

constexpr int kRateHz = 44100;
using Stereo = std::array<std::vector<float>, 2>;

Stereo limited(Stereo sound) {
    OutputCeiling ceiling;
    std::array<AutoBuffer, 2> block;
    // One ceiling sees all blocks, since its gain carries over. 44100 and 6300 are multiples of
    // 63, so no sample is left over.
    for (std::size_t at = 0; at + 63 <= sound[0].size(); at += 63) {
        for (const int c : {0, 1}) std::copy_n(&sound[c][at], 63, block[c].resize(63));
        ceiling.process(block, kRateHz);
        for (const int c : {0, 1}) std::ranges::copy(block[c].span(), &sound[c][at]);
    }
    return sound;
}

std::vector<float> note(float peak) {
    std::vector<float> sound = tone(82.0, kRateHz, 1.0);
    // Taken twice because the tone is expected to swing to 0.5. A peak of 7.9 stays just under 18
    // dB, which is 7.94.
    for (float& sample : sound) sample *= 2.0f * peak;
    return sound;
}

}  // namespace

TEST(OutputCeiling, changesNothingBelowEighteenDecibels) {
    const Stereo sound{note(7.9f), note(0.1f)};
    EXPECT_EQ(limited(sound), sound);
}

TEST(OutputCeiling, turnsALoudNoteDownWithoutDistortingItAndBothChannelsAlike) {
    for (const float peak : {9.0f, 1e4f, 1e27f}) {
        const Stereo heard = limited({note(peak), note(0.25f * peak)});
        EXPECT_NEAR(20.0 * std::log10(std::ranges::max(heard[0])), 18.0, 0.001) << peak;
        EXPECT_LT(findTone(heard[0], 82.0, kRateHz).restDb, -60.0) << peak;
        // The quiet channel must keep its ratio to the loud one, or the stereo image would move.
        EXPECT_FLOAT_EQ(heard[1][30000], 0.25f * heard[0][30000]) << peak;
    }
}

TEST(OutputCeiling, isBackATenthOfASecondAfterAnyPeak) {
    for (const float peak : {16.0f, 3e38f}) {
        Stereo sound{std::vector(6300, 0.5f), std::vector(6300, 0.5f)};
        sound[0][100] = peak;
        // In the other channel and before the peak: it has to become silence without touching the
        // gain.
        sound[1][50] = NAN;
        const Stereo heard = limited(sound);
        EXPECT_EQ(heard[1][50], 0.0f);
        // Sample 99 lies in the same block as the peak and is still untouched: the gain changes by
        // the sample, not by the block.
        EXPECT_EQ(heard[1][99], 0.5f);
        // For a peak of 16 the gain is 7.94 / 16 = 0.496, which makes 0.248 of 0.5.
        EXPECT_LT(heard[1][100], 0.25f);
        EXPECT_LT(heard[1][100 + 3500], 0.5f);
        // 4420 samples are just over 0.1 s. After 3500, 79 ms, the gain is still on its way back.
        EXPECT_EQ(heard[1][100 + 4420], 0.5f);
    }
}

TEST(AudioEdge, letsNothingBeyondFullScaleOut) {
    for (const int deviceHz : {44100, 48000}) {
        QKAudioIORenderer renderer;
        AudioEdge edge(renderer);
        ASSERT_TRUE(edge.prepare({deviceHz, 1024}, kRateHz));
        std::vector<float> in(1024, 8.0f), left(1024), right(1024);
        in[300] = NAN;
        in[400] = -INFINITY;
        edge.playBlock({{in.data(), in.data()}, {left.data(), right.data()}, 1024});
        // A comparison with NaN is false, so this finds one that got through as well.
        EXPECT_TRUE(std::ranges::all_of(right, [](float one) { return std::abs(one) <= 1.0f; }));
        EXPECT_EQ(left.back(), 1.0f);
    }
}
