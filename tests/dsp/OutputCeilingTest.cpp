/*
 * Runs sounds through OutputCeiling and measures what comes out. Test signals come from note or
 * are built sample by sample, then limited passes them in short blocks through a new limiter and
 * returns them. The tests look at the peak, the purity of the tone, the balance of the channels
 * and the time the gain takes to recover.
 */
#include "dsp/envelopes/OutputCeiling.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "audio/tone.h"

namespace {

constexpr int kRateHz = 44100;
using Stereo = std::array<std::vector<float>, 2>;

Stereo limited(Stereo sound) {
    OutputCeiling ceiling;
    // A rest shorter than a block would stay unprocessed, so lengths should be multiples of 63, as
    // 50400 = 800 * 63 is.
    for (std::size_t at = 0; at + 63 <= sound[0].size(); at += 63) {
        ceiling.process(std::array{&sound[0][at], &sound[1][at]}, 63, kRateHz);
    }
    return sound;
}

std::vector<float> note(float peak) {
    std::vector<float> sound = tone(82.0, kRateHz, 1.0);
    for (float& sample : sound) sample *= 2.0f * peak;
    return sound;
}

}  // namespace

TEST(OutputCeiling, changesNothingBelowIt) {
    // 20 * log10(0.966) is -0.30 dB, just under the ceiling, so even the louder channel must pass
    // bit for bit.
    const Stereo sound{note(0.966f), note(0.1f)};
    EXPECT_EQ(limited(sound), sound);
}

TEST(OutputCeiling, turnsALoudNoteDownWithoutDistortingItAndBothChannelsAlike) {
    for (const float peak : {1.1f, 1e4f, 1e27f}) {
        const Stereo heard = limited({note(peak), note(0.25f * peak)});
        EXPECT_NEAR(20.0 * std::log10(std::ranges::max(heard[0])), -0.3, 0.001) << peak;
        EXPECT_LT(findTone(heard[0], 82.0, kRateHz).restDb, -60.0) << peak;
        // A ratio that is still a quarter shows that both channels got the same gain.
        EXPECT_FLOAT_EQ(heard[1][30000], 0.25f * heard[0][30000]) << peak;
    }
}

/// The loudness of a wave is the highest sample in it.
TEST(OutputCeiling, aNoteThatFadesNeverSwells) {
    for (const double fallDb : {8.0, 20.0}) {  // a second
        std::vector<float> sound = tone(82.0, kRateHz, 3.0);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            const double db = 12.0 - fallDb * static_cast<double>(i) / kRateHz;  // 6 dB too loud
            sound[i] *= static_cast<float>(std::pow(10.0, db / 20.0));
        }
        const std::vector<float> heard = limited({sound, sound})[0];
        float before = 1.0f;
        // One period of 82 Hz lasts 44100 / 82 = 538 samples, so each window holds a crest.
        for (std::size_t at = 0; at + 538 <= heard.size(); at += 538) {
            const float loudness = std::ranges::max(std::span(heard).subspan(at, 538));
            EXPECT_LT(loudness, 1.01f * before) << fallDb << " dB, " << at;
            before = loudness;
        }
    }
}

TEST(OutputCeiling, isBackASecondAfterALoudNoteAndSoonerAfterAFault) {
    for (const auto& [peak, frames] : {std::pair{4.0f, 45700}, std::pair{3e38f, 4420}}) {
        Stereo sound{std::vector(50400, 0.5f), std::vector(50400, 0.5f)};
        sound[0][100] = peak;
        // The right channel makes the gain visible: the NAN must become zero without moving it,
        // and only the left peak at 100 may lower it.
        sound[1][50] = NAN;
        const Stereo heard = limited(sound);
        EXPECT_EQ(heard[1][50], 0.0f);
        EXPECT_EQ(heard[1][99], 0.5f);
        EXPECT_LT(heard[1][100], 0.25f);
        EXPECT_LT(heard[1][100 + frames * 9 / 10], 0.5f);
        // Recovery ends at exactly full gain, after 45700 frames for a peak of 4 but after 4420
        // for the huge one.
        EXPECT_EQ(heard[1][100 + frames], 0.5f);
    }
}
