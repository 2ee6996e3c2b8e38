// Delays, checked with a click: when do its echoes come, on which side, and how loud?

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "measure/FxPlayer.h"

namespace {

// What echoNear() returns has the absolute sample value as its height. In the tables of
// changesSides the same field is an exponent, the number of repeats the echo has been through.
struct Echo {
    double ms;
    float height;
};

class EchoTest : public testing::Test {
protected:
    // keepsTheTempo ends at 96 kHz. Putting the rate back here also covers a test that stops early
    // at a failed ASSERT.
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
        // Settings and tempo go in before settle(), so the delay stands at its final time when the
        // click arrives. A change of time while it plays would make it glide and move the echo.
        for (const Setting& set : to) player.fx().setParameter(set.index, set.value);
        player.fx().setTempo(tempo);
        player.settle();
        const auto frames = static_cast<std::size_t>(seconds * g_sampleRate);
        FxPlayer::Channels in(2, std::vector<float>(frames));
        // The click is the very first frame, so the position of an echo divided by the rate is
        // directly its delay.
        in[0][0] = 1.0f;
        return player.play(in, 64);
    }

    /// The highest point within 20 ms of a time.
    static Echo echoNear(const std::vector<float>& sound, double ms) {
        const double perMs = g_sampleRate / 1000.0;
        // The time must be at least 20 ms, and the sound must go on for 20 ms past it; neither is
        // checked. The second echo of 750 ms needs 1520 ms, which the two seconds played here
        // cover.
        const auto from = sound.begin() + static_cast<int>((ms - 20.0) * perMs);
        // Compared by magnitude, so an inverted echo is found as well. Of equally high points the
        // first one counts.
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
        double ms;
        double slackMs;
    };
    // The middle of one of 13 equal steps, 7/13 to 8/13, so rounding can't tip it into a
    // neighbour. In the same way 6.5/13 is the dotted eighth, three quarters of a beat: 483.9 ms
    // at 93 BPM.
    constexpr float kQuarter = 7.5f / 13.0f;
    // In the standard delay, parameter 1 chooses how the time is counted. At 120 BPM, 0.001 gives
    // a quarter of 500 ms, 0.002 makes that position a dotted eighth of 375 ms, and 0.003 counts
    // in triplets, two thirds of a beat being 333.3 ms. With 0 the time doesn't follow the tempo.
    const Case cases[] = {
        {"Ulvo2.Delay", 120.0f, {{0, kQuarter}, {4, 0.0f}}, 500.0, 0.1},
        {"Ulvo2.Delay", 93.0f, {{0, 6.5f / 13.0f}, {4, 0.0f}}, 0.75 * 60000.0 / 93.0, 0.1},
        {"Ulvo2.Delay", 120.0f, {{0, 0.3f}, {4, 1.0f}}, 300.7, 0.1},
        {"DelayYsk", 100.0f, {{0, kQuarter}, {3, 1.0f}, {4, 0.0f}}, 600.0, 0.1},
        {"DelayYsk", 100.0f, {{0, kQuarter}, {3, 1.0f}, {4, 1.0f}}, 600.5, 0.8},  // it wobbles
        {"Ulvo2.MemoryMan", 80.0f, {{5, kQuarter}, {6, 0.0f}, {4, 0.0f}}, 750.0, 0.1},
        {"VANTLE.DelayDM3", 140.0f, {{0, kQuarter}, {3, 0.0f}}, 60000.0 / 140.0 + 0.4, 0.5},
        {"OlvexDelay.StandardDelay", 120.0f, {{0, 0.5f}, {1, 0.001f}}, 500.0, 0.1},
        {"OlvexDelay.StandardDelay", 120.0f, {{0, 0.5f}, {1, 0.002f}}, 375.0, 0.1},
        {"OlvexDelay.StandardDelay", 120.0f, {{0, 0.7f}, {1, 0.003f}}, 1000.0 / 3.0, 0.1},
        {"OlvexDelay.StandardDelay", 120.0f, {{0, 0.5f}, {1, 0.0f}}, 586.2, 0.1},
        {"OlvexDelay.TapeDelay", 120.0f, {{0, 0.5f}, {1, 0.001f}}, 500.4, 0.4},
    };
    // The same milliseconds at three rates: a length counted in frames of one rate would miss at
    // the others.
    for (const float rate : {44100.0f, 32000.0f, 96000.0f}) {
        g_sampleRate = rate;
        for (const Case& c : cases) {
            SCOPED_TRACE(testing::Message() << c.key << ", " << c.bpm << " BPM, " << rate << " Hz");
            const auto heard = click(c.key, c.bpm, c.settings, 2.0f);
            EXPECT_NEAR(heard[0][0], 1.0f, 1e-6f);
            EXPECT_NEAR(echoNear(heard[0], c.ms).ms, c.ms, c.slackMs);
            // The second echo has gone round the loop twice, so a small error in its length shows
            // up doubled, and the slack is doubled to match.
            EXPECT_NEAR(echoNear(heard[0], 2.0 * c.ms).ms, 2.0 * c.ms, 2.0 * c.slackMs);
        }
    }
}

TEST_F(EchoTest, changesSides) {
    struct Pattern {
        const char* key;
        std::initializer_list<Setting> settings;
        float first;    // how loud the first echo is
        float repeats;  // what is left of it in the next
        std::vector<Echo> left, right;
    };
    constexpr float kQuarter = 7.5f / 13.0f, kEighth = 4.5f / 13.0f;
    // A fourth-degree polynomial at 0.6, which comes to 0.393: what the second pedal leaves of an
    // echo in the next one.
    const float taper =
        0.37623838f * 0.6f + 0.31467932f * 0.36f + 0.16335705f * 0.216f + 0.1445363f * 0.1296f;
    // Heights are powers of the repeats.
    const Pattern patterns[] = {
        {"Ulvo2.PingPongDelay",
         {{0, kQuarter}, {1, kEighth}, {2, 0.5f}, {4, 0.0f}},
         0.6f,
         0.5f,
         {{500, 0}, {1250, 2}},
         {{750, 1}, {1500, 3}}},
        {"OlvexDelay.PingPongDelay",
         {{0, 0.5f}, {1, 0.001f}},
         0.5f / 0.6f,
         taper,
         {{500, 0}, {1250, 2}},
         {{750, 1}, {1500, 3}}},
    };
    // At 120 BPM the quarter puts the first echo on the left at 500 ms and the eighth puts the
    // next on the right 250 ms later; both come back 750 ms after that. For the first pedal the
    // four heights are 0.6, 0.3, 0.15 and 0.075.
    for (const Pattern& p : patterns) {
        SCOPED_TRACE(p.key);
        const auto heard = click(p.key, 120.0f, p.settings, 2.0f);
        const auto check = [&](const std::vector<float>& sound, const Echo& expected) {
            const Echo echo = echoNear(sound, expected.ms);
            EXPECT_NEAR(echo.ms, expected.ms, 0.1);
            const float height = p.first * std::pow(p.repeats, expected.height);
            // The ratio is compared, not the difference, so the quiet fourth echo is held to the
            // same 40 % as the first.
            EXPECT_NEAR(echo.height / height, 1.0f, 0.4f) << "at " << expected.ms << " ms";
        };
        for (const Echo& echo : p.left) check(heard[0], echo);
        for (const Echo& echo : p.right) check(heard[1], echo);
        // Each side must be silent while the other has its first echo.
        EXPECT_LT(echoNear(heard[1], 500.0).height, 1e-4f);
        EXPECT_LT(echoNear(heard[0], 750.0).height, 1e-4f);
    }
}

TEST_F(EchoTest, keepsDryAndWetApartWhenAsked) {
    FxPlayer player("OlvexDelay.StandardDelay");
    for (const Setting& set : {Setting{0, 0.0f}, {2, 0.0f}, {12, 1.0f}}) {
        player.fx().setParameter(set.index, set.value);
    }
    player.settle();
    player.load({{1.0f}, {0.5f}}, 0, 64);
    player.process();
    constexpr float kEcho = 44.0f;  // 1 ms
    // Four outputs: 0 and 2 carry the dry sides, and the wet ones follow at 1 and 3. The clicks of
    // 1 and 0.5 must come through dry at once and at their own heights, while the wet outputs
    // begin with nothing and peak about 44 frames later, still within the 64 frames.
    for (const auto& [dry, height] : {std::pair{0, 1.0f}, {2, 0.5f}}) {
        const auto wet = player.output(dry + 1);
        EXPECT_FLOAT_EQ(player.output(dry)[0], height);
        EXPECT_EQ(player.output(dry)[43], 0.0f);
        EXPECT_EQ(wet[0], 0.0f);
        EXPECT_NEAR(std::ranges::max_element(wet) - wet.begin(), kEcho, 1.0f);
    }
}

TEST_F(EchoTest, repeatsAsLoudAsItIsTold) {
    // Clean repeats lose nothing but the feedback; in the dark ones each is duller.
    const auto clean =
        click("Ulvo2.Delay", 120.0f, {{0, 7.5f / 13.0f}, {4, 0.0f}, {1, 0.7f}, {3, 1.0f}}, 2.5f);
    for (int i = 1; i < 4; ++i) {
        // With a feedback of 0.7 the echoes are 0.6, 0.42 and 0.294 high.
        EXPECT_NEAR(echoNear(clean[0], 500.0 * i).height, 0.6f * std::pow(0.7f, i - 1), 0.01f);
    }
    const auto dark = click("VANTLE.DelayDM3", 120.0f, {{0, 7.5f / 13.0f}, {2, 1.0f}}, 2.5f);
    // A click is mostly highs, so a loop that darkens the sound lowers its peak faster than the
    // feedback alone would.
    EXPECT_LT(echoNear(dark[0], 1000.0).height, 0.6f * echoNear(dark[0], 500.0).height);
}

TEST_F(EchoTest, glidesWhenTimeIsTurnedAndStaysInTheLine) {
    FxPlayer player("Ulvo2.Delay");
    player.fx().setParameter(0, 0.2f);
    player.settle();
    FxPlayer::Channels tone(1, std::vector<float>(44100));
    for (std::size_t i = 0; i < tone[0].size(); ++i) {
        // The tone moves by at most 0.05 from one frame to the next, so a step of 0.5 is ten times
        // what it does by itself. That leaves room for the faster pitch of a gliding head but not
        // for a jump.
        tone[0][i] = std::sin(0.05f * static_cast<float>(i));
    }
    player.play(tone, 64);
    player.fx().setParameter(0, 1.0f);
    const auto out = player.play(tone, 64);
    for (std::size_t i = 1; i < out[0].size(); ++i) {
        ASSERT_LT(std::abs(out[0][i] - out[0][i - 1]), 0.5f) << "a click at " << i;
    }
    player.fx().setParameter(4, 0.0f);
    player.fx().setTempo(5.0f);  // "1/1" lasts 48 seconds
    EXPECT_EQ(player.fx().getParameterText(0), L"1/1");
    // Nothing is asserted about this sound. The time asked for is far longer than what has been
    // played, and the delay has to get through the second without reading outside its line.
    player.play(tone, 64);
}

}  // namespace
