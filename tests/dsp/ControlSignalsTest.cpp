/*
 * Checks the slow signals that steer the sound, and the conversion of stored values to integers.
 * The envelope follower and the knob taper are fed constants and compared with an exponential
 * approach, which covers 1 - 1/e, or 63.2 %, of the way in one time constant.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <vector>

#include "dsp/envelopes/EnvelopeFollower.h"
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/toInt.h"

// 63.2 % of the way in the time that was set, both ways.
TEST(EnvelopeFollower, keepsItsTimes) {
    for (const float rate : {32000.0f, 44100.0f, 96000.0f}) {
        EnvelopeFollower follower;
        follower.setAttack(5.0f);
        follower.setRelease(80.0f);
        follower.setSampleRate(rate);
        const auto feed = [&](float x, float seconds) {
            for (int i = 0; i < std::lround(seconds * rate); ++i) follower.processSample(x);
        };
        // A negative input must raise the envelope just as a positive one does.
        feed(-1.0f, 0.005f);
        EXPECT_NEAR(follower.getEnvelope(), 0.632f, 0.002f);
        // A full second brings the envelope to 1, so after the 80 ms of release 1/e = 0.368 is
        // left.
        feed(1.0f, 1.0f);
        feed(0.0f, 0.08f);
        EXPECT_NEAR(follower.getEnvelope(), 0.368f, 0.002f);
        follower.setMinAttackStep(2.0f);
        // This is a single sample. With the large minimum step the envelope reaches 0.9 at once
        // and does not overshoot.
        feed(0.9f, 1.0f / rate);
        EXPECT_FLOAT_EQ(follower.getEnvelope(), 0.9f);
    }
}

TEST(KnobTaper, glidesToTheGainOfItsType) {
    constexpr std::pair<int, float> kFullGains[] = {
        {0, 0.9988f}, {1, 0.9743f}, {4, 0.9998f}, {5, 1.0009f}, {6, 1.0f}};
    for (const auto& [type, gain] : kFullGains) {
        KnobTaper taper;
        taper.setTaperType(type);
        taper.set(1.0f);
        std::vector<float> sound(20000, 1.0f);
        taper.process(sound.data(), sound.data(), 20000);
        // Each sample covers 0.002 of the remaining way, so after 500 samples 1 - 0.998^500 =
        // 0.632 of it is done.
        EXPECT_NEAR(sound[0], 0.002f * gain, 1e-5f);
        EXPECT_NEAR(sound[499], 0.632f * gain, 0.002f);
        EXPECT_NEAR(sound.back(), gain, 1e-4f) << type;
        EXPECT_EQ(KnobTaper::gainAt(type, 0.0f), 0.0f);
    }
}

TEST(CodeIndex, readsEveryStoredCode) {
    for (int index = 0; index < 64; ++index) {
        // Codes are stored as thousandths, 37 as 0.037. A float may hold slightly less than that,
        // so plain truncation could give the index below.
        const auto stored = static_cast<float>(index * 0.001);
        EXPECT_EQ(codeIndex(stored), index);
        EXPECT_TRUE(isCode(stored, index));
        EXPECT_FALSE(isCode(stored, index + 1));
    }
    // A plain cast of such values is undefined in C++, so toInt holds them at the limits and turns
    // NaN into 0.
    EXPECT_EQ(toInt(1e30f), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(toInt(-std::numeric_limits<float>::infinity()), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(toInt(std::numeric_limits<float>::quiet_NaN()), 0);
    EXPECT_EQ(toInt(-2.9f), -2);
}
