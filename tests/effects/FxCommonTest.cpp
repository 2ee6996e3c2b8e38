/*
 * Plays a constant level through a small effect that doubles it, to check how FxCommon switches,
 * fades, adopts sample rates and answers by default. The level tells the state: 1 is the bypassed
 * sound, 2 the effect, anything between a fade. Counters in the effect show when the base class
 * calls its hooks and its processing. The length of a fade follows the global sample rate, so the
 * fixture sets that before each test and restores it afterwards.
 */
#include "effects/frame/FxCommon.h"

#include <gtest/gtest.h>

namespace {

/// Doubles the sound and counts its calls.
class Doubler : public FxCommon {
public:
    int32_t getParameterCount() override { return 1; }
    float getParameter(int32_t) override { return 1.0f; }
    void reset() override { ++resets; }
    void onTempoChanged() override { ++tempoChanges; }
    void onSampleRateChanged() override { ++rateChanges; }
    using FxCommon::process;
    // The base class decides whether the lambda runs and applies the fades around it, so runs
    // stays at 0 while just the dry sound is heard.
    void process(float** in, float** out, int32_t frames) override {
        processBuffersWithBypass(in, out, frames, 1, [&] {
            for (int32_t i = 0; i < frames; ++i) out[0][i] = 2.0f * in[0][i];
            ++runs;
        });
    }
    std::vector<float> play(int32_t frames, float level = 1.0f) {
        // The -99 shows up in any sample that the effect fails to write.
        std::vector<float> in(frames, level), out(frames, -99.0f);
        float *ins = in.data(), *outs = out.data();
        FxCommon::process(ProcessParam{1, frames, &ins, &outs, nullptr});
        return out;
    }

    int resets = 0, runs = 0, tempoChanges = 0, rateChanges = 0;
};

class FxCommonTest : public testing::Test {
protected:
    FxCommonTest() { g_sampleRate = 44100.0f; }
    ~FxCommonTest() override { g_sampleRate = 44100.0f; }

    /// Plays until `fx` has arrived, and says at what level.
    float settled() {
        // Two blocks, one for each fade: the effect fades in from the block after the one in which
        // the dry sound ended.
        fx.play(400);
        fx.play(400);
        return fx.play(1)[0];
    }
    Doubler fx;
};

}  // namespace

TEST_F(FxCommonTest, switchesOnSampleBySample) {
    // 3 ms at 44.1 kHz, cut to whole samples.
    constexpr int kRamp = 132;
    EXPECT_EQ(fx.play(512), std::vector<float>(512, 1.0f)) << "new effects are bypassed";
    fx.setEnabled(true);
    const auto dry = fx.play(512);
    for (int i = 0; i < 512; ++i) {
        // Falls from 130/132 at the first sample to 0 at sample 130. The rest of the block stays
        // silent, with the effect reset but not yet run.
        ASSERT_FLOAT_EQ(dry[i], i < kRamp - 1 ? float(kRamp - 2 - i) / kRamp : 0.0f) << i;
    }
    EXPECT_EQ(fx.resets, 1);
    EXPECT_EQ(fx.runs, 0);
    const auto wet = fx.play(512);
    for (int i = 0; i < 512; ++i) {
        const float gain = std::min(1.0f, float(i) / kRamp);  // of the input and of the output
        // The gain applies before and after the effect, so it counts twice: at sample 66 it is
        // 0.5, and 2 * 0.25 gives 0.5.
        ASSERT_FLOAT_EQ(wet[i], 2.0f * gain * gain) << i;
    }
    EXPECT_EQ(fx.resets, 1);
}

TEST_F(FxCommonTest, theLastWishWins) {
    // What is asked for, and how long the fade that it meets has been running.
    const struct {
        // Each wish, on or off, with the frames played after it. With 0 frames the next wish
        // follows at once.
        std::vector<std::pair<bool, int>> wishes;
        float level;
        int resets;
    } kCases[] = {
        {{{true, 50}, {false, 0}}, 1.0f, 1},
        {{{true, 50}, {true, 50}, {true, 0}}, 2.0f, 1},
        {{{true, 400}, {false, 50}, {true, 0}}, 2.0f, 2},
        {{{true, 200}, {false, 0}}, 1.0f, 2},  // during the fade-in
    };
    for (const auto& [wishes, level, resets] : kCases) {
        SCOPED_TRACE(testing::Message() << "case " << &wishes - &kCases[0].wishes);
        fx.resets = 0;
        fx.setEnabled(false);
        EXPECT_EQ(settled(), 1.0f);
        // Cleared again, because coming back to the dry sound from the case before can reset the
        // effect as well.
        fx.resets = 0;
        for (const auto& [on, frames] : wishes) {
            fx.setEnabled(on);
            fx.play(frames);
        }
        EXPECT_EQ(settled(), level);
        EXPECT_EQ(fx.resets, resets);
    }
}

TEST_F(FxCommonTest, anySplitIntoBlocksFadesAlike) {
    const auto whole = [] {
        Doubler fx;
        fx.setEnabled(true);
        return fx.play(131);
    }();
    fx.setEnabled(true);
    std::vector<float> parts;
    // Adds up to 131, the length of the falling fade. Empty blocks must not move it on.
    for (const int frames : {0, 1, 0, 7, 64, 59}) {
        const auto part = fx.play(frames);
        parts.insert(parts.end(), part.begin(), part.end());
    }
    EXPECT_EQ(parts, whole);
}

TEST_F(FxCommonTest, adoptsARateOnlyWhenAsked) {
    fx.setSampleRate(48000.0f);
    EXPECT_EQ(g_sampleRate, 48000.0f);
    EXPECT_EQ(fx.rateChanges, 0);
    fx.setEnabled(true);
    // Still on the old ramp of 132 samples, though the global rate has changed.
    EXPECT_FLOAT_EQ(fx.play(1)[0], 130.0f / 132.0f);
    fx.applySampleRate();
    EXPECT_EQ(fx.rateChanges, 1);
    EXPECT_FLOAT_EQ(fx.play(1)[0], 143.0f / 144.0f) << "the fade starts again on the new ramp";
}

TEST_F(FxCommonTest, answersWhatNobodySaidBetter) {
    fx.setTempo(120.0f);
    EXPECT_EQ(fx.getTempo(), 120.0f);
    EXPECT_EQ(fx.tempoChanges, 1);
    // By default the text is the value times ten with one decimal, and the name is the index, even
    // beyond the last parameter.
    EXPECT_EQ(fx.getParameterText(0), L"10.0");
    EXPECT_EQ(fx.getParameterText(0, 0.35f), L"3.5");
    EXPECT_EQ(fx.getParameterName(3), L"3");
    EXPECT_EQ(fx.getParameterRange(0).type, 0);
    EXPECT_EQ(fx.getParameterRange(0).values, (std::vector{0.0f, 1.0f}));
}
