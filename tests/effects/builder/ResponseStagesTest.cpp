/*
 * Tests the stages that learn, load, check and combine impulse responses. Data goes in by
 * setBinaryData or by playing sounds between commands, and comes back by getBinaryData or as the
 * answer to a click, which is then compared by its gain at many frequencies or tap by tap. Refused
 * data is tested as closely as good data. Sizes are in bytes, except for the combiner, which
 * counts floats.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "dsp/cabinets/cabinets.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/response.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"

namespace {

using Sound = std::vector<float>;

Sound noise(std::size_t count) {
    std::mt19937 random(11);
    std::normal_distribution<float> loudness(0.0f, 0.1f);
    Sound sound(count);
    for (float& sample : sound) sample = loudness(random);
    return sound;
}

Sound click(std::size_t count) {
    Sound sound(count);
    sound[0] = 1.0f;
    return sound;
}

int32_t bytes(const Sound& taps) { return static_cast<int32_t>(taps.size() * sizeof(float)); }

}  // namespace

TEST(ToneMatching, learnsTheFilterBetweenTwoSounds) {
    FiltBiquad shelf, bell;
    shelf.designHighShelf(9.0f, 2000.0f, 4.0f);
    bell.designPeaking(-8.0f, 500.0f, 1.0f);
    const auto filtered = [&](Sound sound) {
        for (FiltBiquad* filter : {&shelf, &bell}) {
            filter->process(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
            // The filters are used again for the click below, so no state of the noise may remain
            // in them.
            filter->clear();
        }
        return sound;
    };

    FxPlayer player("olvex.toneMatching");
    player.settle();
    const Sound first = noise(200000);
    // A sound is heard between two commands: 0.1 and 0.101 enclose the first, 0.2 and 0.201 the
    // second. After that, 0.3 and 0.4 are sent before the learned filter is played.
    const auto hear = [&](float begin, float take, const Sound& sound) {
        player.fx().setParameter(0, begin);
        player.play({sound}, 64);
        player.fx().setParameter(0, take);
    };
    player.fx().setParameter(0, 0.0f);  // it listens from the start: the silence doesn't count
    hear(0.1f, 0.101f, first);
    hear(0.2f, 0.201f, filtered(first));
    player.fx().setParameter(0, 0.3f);
    player.fx().setParameter(0, 0.4f);

    player.settle();
    const Sound learned = player.play({click(8192)}, 64)[0];
    const Sound known = filtered(click(8192));
    std::vector<double> apart;
    for (double hz = 100.0; hz < 8000.0; hz *= 1.05) {
        // The quotient is the same at all frequencies if only the loudness differs, so its spread
        // shows errors in the shape.
        apart.push_back(decibels(gainAt(learned, hz, 44100) / gainAt(known, hz, 44100)));
    }
    // Both sounds come out equally loud, so that only the shape counts.
    const auto [low, high] = std::ranges::minmax(apart);
    EXPECT_LT(high - low, 1.0);
    // high + low is twice the middle of the range, so the overall level may be off by up to 10 dB.
    EXPECT_LT(std::abs(high + low), 20.0);
}

TEST(ToneMatching, letsTheSoundThroughWhileItListens) {
    FxPlayer player("olvex.toneMatching");
    player.settle();
    const Sound sound = noise(640);
    for (const float command : {0.0f, 0.1f, 0.2f, 0.202f, 0.0f}) {
        player.fx().setParameter(0, command);
        // Compared bit by bit: while listening the stage may not filter, scale or delay.
        EXPECT_EQ(player.play({sound}, 64)[0], sound) << command;
    }
}

TEST(ToneMatching, learnsNothingFromSilence) {
    FxPlayer player("olvex.toneMatching");
    player.settle();
    // All the commands of a full run, but without any sound between them.
    for (const float command : {0.0f, 0.1f, 0.101f, 0.2f, 0.201f, 0.3f, 0.4f}) {
        player.fx().setParameter(0, command);
    }
    Sound taps(2048);
    EXPECT_FALSE(player.fx().getBinaryData(0, taps.data(), bytes(taps)));
    const Sound sound = noise(640);
    // With nothing learned, the sound must still pass unchanged.
    EXPECT_EQ(player.play({sound}, 64)[0], sound);
}

TEST(olvexIRLoader, soundsAsTheResponseDidAtItsOwnRate) {
    for (const auto& [ownRate, highestHz] :
         {std::pair{48000.0, 12000.0}, {96000.0, 12000.0}, {32000.0, 6000.0}}) {
        SCOPED_TRACE(ownRate);
        FiltBiquad cone;  // most loud at once, as a speaker is
        cone.designLowPass(0.0f, 4500.0f, 0.9f);
        Sound response = click(2000);
        for (int i = 0; i < 2; ++i) cone.process(response.data(), response.data(), 2000);

        FxPlayer player("olvex.IRLoader");
        player.fx().setParameter(5, 0.8f);  // 0 dB
        player.fx().setParameter(8, static_cast<float>(ownRate));
        ASSERT_TRUE(player.fx().setBinaryData(0, response.data(), bytes(response)));
        player.settle();
        // The longest case is 2000 taps at 32000 Hz, which become 2756 at 44100 Hz, so 4096 frames
        // catch the whole answer.
        const Sound heard = player.play({click(4096)}, 64)[0];
        for (double hz = 50.0; hz < highestHz; hz *= 1.2) {
            // The sum over the taps is an integral: more taps in a second weigh less each.
            const double expected = gainAt(response, hz, ownRate);
            // The sum of the taps has to survive the change of rate: from 96000 to 44100 Hz fewer
            // than half the taps remain, so each must become 2.18 times as large.
            EXPECT_NEAR(decibels(gainAt(heard, hz, 44100.0) / expected), 0.0, 0.1) << hz;
        }
    }
}

TEST(olvexIRLoader, refusesWhatIsNoResponse) {
    const auto loader = createEffect("olvex.IRLoader");
    Sound broken = click(64);
    broken[3] = std::nanf("");
    // A single NaN is enough to refuse the whole response.
    EXPECT_FALSE(loader->setBinaryData(0, broken.data(), bytes(broken)));
    EXPECT_FALSE(loader->setBinaryData(0, broken.data(), -4));
    EXPECT_FALSE(loader->setBinaryData(0, nullptr, 256));
    EXPECT_FALSE(loader->setBinaryData(1, click(64).data(), 256));
    EXPECT_EQ(loader->getBinaryDataSize(0), 1024);
    // None of the refused calls may have left anything behind that can be read.
    EXPECT_FALSE(loader->getBinaryData(0, broken.data(), bytes(broken)));
}

TEST(FIRDataCheck, bringsForwardWhatComesLate) {
    const auto check = createEffect("olvex.BinaryDataCheck");
    for (const int delay : {0, 1024}) {
        Sound taps(2048), checked(2048);
        taps[9] = 1e-4f;  // what is silent at first counts as broken, not as late
        // Added to what is there, so with no delay tap 9 keeps its extra 1e-4, which is within the
        // tolerance. With a delay of 1024 it stands alone before the response.
        for (int i = 0; i < 300; ++i) taps[delay + i] += std::exp(-0.05f * i);
        // The answer tells whether the taps were moved: with no delay it is false, and yet the
        // data can be read back.
        EXPECT_EQ(check->setBinaryData(0, taps.data(), bytes(taps)), delay > 0);
        ASSERT_TRUE(check->getBinaryData(0, checked.data(), bytes(checked)));
        for (int i = 0; i < 300; ++i) EXPECT_NEAR(checked[i], std::exp(-0.05f * i), 1e-3f);
    }
    EXPECT_FALSE(check->setBinaryData(0, click(1024).data(), 4096));
}

TEST(CombineFIR, playsResponsesThroughEachOther) {
    const auto maker = createEffect("olvex.combineFIR");
    float sample = 0.25f, *channel = &sample;
    const auto make = [&](int count) {
        // The response is made during processing, so one block of a single sample has to run
        // before it is read.
        maker->process({1, 1, &channel, &channel, nullptr});
        Sound made(static_cast<std::size_t>(count));
        EXPECT_EQ(maker->getBinaryDataSize(0), count);
        EXPECT_TRUE(maker->getBinaryData(0, made.data(), count));
        EXPECT_FALSE(maker->getBinaryData(0, made.data(), count + 1));
        return made;
    };
    // Sizes count floats here.
    ASSERT_TRUE(maker->setBinaryData(0, click(2048).data(), 2048));
    maker->setParameter(0, 0.001f);
    const Sound cabinet = make(2048);
    const auto whole = cabinetResponse(0, 33);
    for (std::size_t i = 0; i < cabinet.size(); ++i) {
        // Played through a click, the cabinet's response stays as it is: 471 taps, then zeros up
        // to the length of the click.
        ASSERT_NEAR(cabinet[i], i < 471 ? whole[i] : 0.0f, 1e-4f) << i;
    }
    const Sound echo = {0.0f, 0.5f, 0.25f}, pair = {1.0f, 0.0f, 0.0f, 2.0f};
    ASSERT_TRUE(maker->setBinaryData(0, echo.data(), 3));
    ASSERT_TRUE(maker->setBinaryData(1, pair.data(), 4));
    maker->setParameter(1, 1.0f);
    // The full result would be 0, 0.5, 0.25, 0, 1, 0.5. It is cut to four, the length of the
    // longer response, so the echo that the 2 makes is lost.
    EXPECT_EQ(make(4), (Sound{0.0f, 0.5f, 0.25f, 0.0f}));
    // The sound itself went through all the blocks unchanged.
    EXPECT_EQ(sample, 0.25f);
}
