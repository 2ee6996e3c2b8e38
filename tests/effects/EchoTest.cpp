// Delays, checked with a click: when do its echoes come, on which side, and how loud?

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "core/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"

namespace {

// One peak of a recording: its place counted from the first sample, and its absolute height, so
// that an inverted echo counts like an upright one.
struct Echo {
    double ms;
    float height;
};

class EchoTest : public testing::Test {
protected:
    // g_sampleRate is global and outlives the fixture. keepsTheTempo leaves it at 96000, so it
    // goes back to 44100 here before another test runs.
    ~EchoTest() override { g_sampleRate = 44100.0f; }

    struct Setting {
        int index;
        float value;
    };

    /// What each channel answers to a click on the left; on both, if the effect hears only one.
    static FxPlayer::Channels click(const char* key, float tempo, std::initializer_list<Setting> to,
                                    float seconds) {
        const FlushDenormals flush;
        FxPlayer player(key);
        // Values and tempo come before settle(), so the glide to the wanted delay time is over
        // when the click goes in. A click sent earlier would return at a time still on the move.
        for (const Setting& set : to) player.fx().setParameter(set.index, set.value);
        player.fx().setTempo(tempo);
        player.settle();
        const auto frames = static_cast<std::size_t>(seconds * g_sampleRate);
        FxPlayer::Channels in(2, std::vector<float>(frames));
        in[0][0] = 1.0f;
        return player.play(in, 64);
    }

    /// The highest point within 20 ms of a time.
    static Echo echoNear(const std::vector<float>& sound, double ms) {
        const double perMs = g_sampleRate / 1000.0;
        // At 44.1 kHz and 500 ms the window starts at sample 480 * 44.1 = 21168 and spans 1764
        // samples. Nothing clips it to the sound: ms must be at least 20, and the sound must last
        // 20 ms beyond it.
        const auto from = sound.begin() + static_cast<int>((ms - 20.0) * perMs);
        const auto peak =
            std::max_element(from, from + static_cast<int>(40.0 * perMs),
                             [](float a, float b) { return std::abs(a) < std::abs(b); });
        return {static_cast<double>(peak - sound.begin()) / perMs, std::abs(*peak)};
    }

    const FlushDenormals m_flush;
};

TEST_F(EchoTest, keepsTheTempo) {
    struct Case {
        const char* key;
        float bpm;
        std::initializer_list<Setting> settings;
        // When the first echo is due. The second is expected at twice this time.
        double ms;
        double slackMs;
    };
    // The first case shows what this value selects: one beat, 60000 / 120 = 500 ms. 6.5 / 13 in
    // the second case gives three quarters of a beat.
    constexpr float kQuarter = 7.5f / 13.0f;
    const Case cases[] = {
        {"Ulvo2.Delay", 120.0f, {{0, kQuarter}, {4, 0.0f}}, 500.0, 0.1},
        {"Ulvo2.Delay", 93.0f, {{0, 6.5f / 13.0f}, {4, 0.0f}}, 0.75 * 60000.0 / 93.0, 0.1},
        {"Ulvo2.Delay", 120.0f, {{0, 0.3f}, {4, 1.0f}}, 300.7, 0.1},
        {"DelayYsk", 100.0f, {{0, kQuarter}, {3, 1.0f}, {4, 0.0f}}, 600.0, 0.1},
        {"DelayYsk", 100.0f, {{0, kQuarter}, {3, 1.0f}, {4, 1.0f}}, 600.5, 0.8},  // it wobbles
        {"Ulvo2.MemoryMan", 80.0f, {{5, kQuarter}, {6, 0.0f}, {4, 0.0f}}, 750.0, 0.1},
        {"VANTLE.DelayDM3", 140.0f, {{0, kQuarter}, {3, 0.0f}}, 60000.0 / 140.0 + 0.4, 0.5},
    };
    for (const float rate : {44100.0f, 32000.0f, 96000.0f}) {
        // Set before click() builds its player. The expected times are in milliseconds and stay
        // the same at each rate, so a delay counted in samples of a fixed rate fails here.
        g_sampleRate = rate;
        for (const Case& c : cases) {
            SCOPED_TRACE(testing::Message() << c.key << ", " << c.bpm << " BPM, " << rate << " Hz");
            const auto heard = click(c.key, c.bpm, c.settings, 2.0f);
            EXPECT_NEAR(heard[0][0], 1.0f, 1e-6f);
            EXPECT_NEAR(echoNear(heard[0], c.ms).ms, c.ms, c.slackMs);
            // The second echo has gone round twice and carries the error of the delay time twice,
            // hence the doubled slack.
            EXPECT_NEAR(echoNear(heard[0], 2.0 * c.ms).ms, 2.0 * c.ms, 2.0 * c.slackMs);
        }
    }
}

TEST_F(EchoTest, repeatsAsLoudAsItIsTold) {
    // Clean repeats lose nothing but the feedback; in the dark ones each is duller.
    const auto clean =
        click("Ulvo2.Delay", 120.0f, {{0, 7.5f / 13.0f}, {4, 0.0f}, {1, 0.7f}, {3, 1.0f}}, 2.5f);
    for (int i = 1; i < 4; ++i) {
        // The expected heights are 0.6, 0.42 and 0.294: each round multiplies by the feedback of
        // 0.7.
        EXPECT_NEAR(echoNear(clean[0], 500.0 * i).height, 0.6f * std::pow(0.7f, i - 1), 0.01f);
    }
    const auto dark = click("VANTLE.DelayDM3", 120.0f, {{0, 7.5f / 13.0f}, {2, 1.0f}}, 2.5f);
    EXPECT_LT(echoNear(dark[0], 1000.0).height, 0.6f * echoNear(dark[0], 500.0).height);
}

TEST_F(EchoTest, glidesWhenTimeIsTurnedAndStaysInTheLine) {
    FxPlayer player("Ulvo2.Delay");
    player.fx().setParameter(0, 0.2f);
    player.settle();
    FxPlayer::Channels tone(1, std::vector<float>(44100));
    for (std::size_t i = 0; i < tone[0].size(); ++i) {
        // About 351 Hz. At full height this sine moves by at most 0.05 from one sample to the
        // next, so the limit of 0.5 below leaves room for the glide, while a jump across the wave
        // can reach 2.
        tone[0][i] = std::sin(0.05f * static_cast<float>(i));
    }
    // Fills the line with the tone first, so that the turn happens while there is sound to tear.
    player.play(tone, 64);
    player.fx().setParameter(0, 1.0f);
    const auto out = player.play(tone, 64);
    for (std::size_t i = 1; i < out[0].size(); ++i) {
        ASSERT_LT(std::abs(out[0][i] - out[0][i - 1]), 0.5f) << "a click at " << i;
    }
    player.fx().setParameter(4, 0.0f);
    player.fx().setTempo(5.0f);  // "1/1" lasts 48 seconds
    EXPECT_EQ(player.fx().getParameterText(0), L"1/1");
    player.play(tone, 64);
}

}  // namespace
