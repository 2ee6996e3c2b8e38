/*
 * Measures the wah pedals by their frequency response and by their meter. answerToClick gives the
 * response at a fixed pedal, which is compared with a designed filter or searched by topOf for its
 * peak; positions follows a pedal that moves by itself. Most checks turn on where the peak lies
 * and how high it is.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>

#include "EffectTest.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/math/gain.h"
#include "dsp/response.h"
#include "measure/tone.h"

namespace {

// The click is quiet and the answer is scaled back by 100, so it reads as the answer to a click of
// 1. That holds only while the effect is linear at this level.
std::vector<float> answerToClick(const char* key, const Values& values) {
    std::vector<float> click(8192);
    click[0] = 0.01f;
    std::vector<float> answer = playerOf(key, values).play({click}, 64)[0];
    for (float& sample : answer) sample *= 100.0f;
    return answer;
}

struct Top {
    float hz;
    double db;
};

Top topOf(const std::vector<float>& answer) {
    float loudest = 0.0f;
    double most = 0.0;
    // Steps of 1 percent set how finely the peak is found, so tolerances on hz need to be wider.
    // Peaks outside 150 to 3000 Hz are not seen.
    for (float hz = 150.0f; hz < 3000.0f; hz *= 1.01f) {
        const double gain = gainAt(answer, hz, 44100.0);
        // Must come before `most` is raised, or the comparison would never be true.
        if (gain > most) loudest = hz;
        most = std::max(most, gain);
    }
    return {loudest, decibels(most)};
}

/// Where the panel's meter shows the pedal in each block of 441 samples.
std::vector<float> positions(FxPlayer& player, const std::vector<float>& sound) {
    const auto meters = player.fx().meterRows();
    if (meters.size() != 1) throw std::logic_error("The panel has no meter for the pedal.");
    std::vector<float> all;
    // 441 samples are 10 ms at 44100 Hz, so there are 100 readings a second. The player has to be
    // built for blocks of 441, and a remainder shorter than that is dropped.
    for (std::size_t at = 0; at + 441 <= sound.size(); at += 441) {
        player.load({sound}, at, 441);
        player.process();
        all.push_back(0.0f);
        EXPECT_TRUE(player.fx().getRealtimeData(meters[0].dataId, &all.back(), sizeof(float)));
    }
    return all;
}

}  // namespace

TEST(FxCryWah, isThePeakThatTheCookbookGives) {
    for (const float pedal : {0.0f, 0.3f, 0.65f}) {
        const auto answer = answerToClick("CryWah", {{0, pedal}});
        FiltBiquad filter;
        // At a pedal of 0.65 this is a peak of 26 dB at 1440 Hz with a Q of 1.576.
        filter.designPeaking(26.0f, 400.0f + 1600.0f * pedal, 2.2f - 0.96f * pedal);
        std::vector<float> expected(answer.size());
        expected[0] = 1.0f;
        filter.process(expected.data(), expected.data(), static_cast<int32_t>(expected.size()));
        for (float hz = 60.0f; hz < 15000.0f; hz *= 1.3f) {
            EXPECT_NEAR(decibels(gainAt(answer, hz, 44100.0)),
                        decibels(gainAt(expected, hz, 44100.0)), 0.1)
                << hz << " Hz, pedal " << pedal;
        }
    }
    // Near the toe half of the dry sound comes in.
    const auto toe = answerToClick("CryWah", {{0, 1.0f}});
    // 26 dB is a factor of 19.95; half of it and half of the dry sound make 10.48 at the peak.
    EXPECT_NEAR(gainAt(toe, 2000.0, 44100.0), 0.5 + 0.5 * dbToGain(26.0f), 0.05);
}

TEST(FxWahHD, sweepsEachVoiceOverItsRange) {
    struct Range {
        float low, high;
        double lowPassDb;  // at the toe: a Q of 10.5, and the voice's own peak
    };
    // A Q of 10.5 is 20.4 dB, so the first voice adds 12 dB of its own and the last two 2 dB. All
    // the ranges lie within what topOf searches.
    constexpr Range kRanges[] = {{200, 1000, 32.4}, {320, 1280, 30.4}, {450, 1620, 29.4},
                                 {600, 1860, 28.4}, {400, 2400, 22.4}, {200, 2600, 22.4}};
    for (int voice = 0; voice < 6; ++voice) {
        for (const float type : {0.0f, 0.001f, 0.002f}) {
            SCOPED_TRACE(testing::Message() << "voice " << voice << ", type " << type);
            const auto topAt = [&](float pedal) {
                return topOf(answerToClick(
                    "Ulvo2.WahHD",
                    {{0, type}, {1, 0.001f * voice}, {2, 1.0f}, {6, 0.0f}, {7, 0.0f}, {8, pedal}}));
            };
            const auto [low, high, lowPassDb] = kRanges[voice];
            // The pedal's way is curved: half way down it has covered only 0.2057 of the range,
            // which puts the first voice at 364.5 Hz and not at 600.
            const float middle = low + (high - low) * std::pow(0.29624f, 1.3f);
            EXPECT_NEAR(topAt(0.0f).hz / low, 1.0f, 0.02f);
            EXPECT_NEAR(topAt(0.5f).hz / middle, 1.0f, 0.03f);
            const Top toe = topAt(1.0f);
            EXPECT_NEAR(toe.hz / high, 1.0f, 0.03f);
            EXPECT_NEAR(toe.db, type == 0.0f ? lowPassDb : 18.0, 0.5);
        }
    }
}

TEST(FxWahHD, startsItsBoostWithoutAClick) {
    FxPlayer wah = playerOf("Ulvo2.WahHD", {{6, 0.0f}, {7, 0.0f}});
    const FxPlayer::Channels tone{sineTone(196.0f, 1.0f, 44100.0f, 0.1f)};
    // Parameter 6 starts at 0 and is turned to 1 while the tone is sounding.
    EXPECT_LT(sharpestBend(wah.play(tone, 64, {{0.5f, 6, 1.0f}})[0]), 0.001f);
}

TEST(FxWahHD, isMovedByAWaveOrByThePlaying) {
    FxPlayer wave("Ulvo2.WahHD", 441);
    wave.fx().setParameter(7, 0.5f);
    wave.fx().setParameter(9, 1.0f);  // 2 Hz
    wave.settle();
    int tops = 0;
    const auto moved = positions(wave, std::vector<float>(5 * 44100));
    for (std::size_t i = 1; i + 1 < moved.size(); ++i) {
        // One strict and one loose comparison count a top of two equal readings once.
        tops += moved[i] > moved[i - 1] && moved[i] >= moved[i + 1];
    }
    // Five seconds at 2 Hz are ten periods.
    EXPECT_EQ(tops, 20);  // it reaches the toe twice a period

    FxPlayer touch("Ulvo2.WahHD", 441);
    touch.settle();
    const auto reached = [&](float level) {
        return positions(touch, std::vector<float>(44100, level)).back();
    };
    EXPECT_NEAR(reached(0.0f), 0.0f, 0.01f);
    // The pedal follows the level in a straight line: 0.005 * 15.0085 * 4.677 = 0.351. The next
    // level would give 7.02 and is held at 1. The levels rise because the same player carries its
    // state from one to the next.
    EXPECT_NEAR(reached(0.005f), 0.005f * 15.0085f * dbToGain(13.4f), 0.01f);
    EXPECT_NEAR(reached(0.1f), 1.0f, 0.01f);
}
