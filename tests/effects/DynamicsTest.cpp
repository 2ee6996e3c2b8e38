/*
 * Measures compressors, gates and the volume effect by the gain they apply to simple signals. Most
 * sounds are constant levels, so output divided by input is the gain at that moment, read at the
 * end of a play or at a chosen time within it. An FxPlayer keeps its state between plays, and the
 * tests use this to compare levels or to follow a glide. The gate's key input is tested on the
 * bare effect instead.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "dsp/math/gain.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"

namespace {

using Sound = std::vector<float>;

/// A level that stands still: what comes out of it is the effect's gain.
Sound steady(float db, float seconds) {
    return Sound(static_cast<std::size_t>(seconds * 44100.0f), dbToGain(db));
}
Sound operator+(Sound one, const Sound& other) {
    one.insert(one.end(), other.begin(), other.end());
    return one;
}
// Only the last sample counts, so the sound must be long enough for the effect to come to rest,
// and must not end in zero.
float gainDbAtEnd(FxPlayer& player, const Sound& sound) {
    return gainToDb(player.play({sound}, 64)[0].back() / sound.back());
}

struct Compressor {
    const char* key;
    int knob;  // that sets threshold and ratio
    float value;
    float thresholdDb;
    float ratio;
};

}  // namespace

TEST(Compressors, holdWhatIsAboveTheThresholdByTheirRatio) {
    for (const auto& [key, knob, value, thresholdDb, ratio] : {
             Compressor{"VANTLE.RedComp", 1, 0.5f, -18.0f, 6.683f},
             Compressor{"VANTLE.RedComp", 1, 1.0f, -36.0f, 31.62f},
             Compressor{"Compressor", 1, 0.0f, -36.0f, 1.778f},
             Compressor{"Compressor", 1, 0.7f, -10.8f, 66.83f},
             Compressor{"VANTLE.BBEOpticalComp", 1, 0.5f, -18.0f, 23.71f},
             Compressor{"VANTLE.BassComp", 0, 1.0f, -25.0f, 5.0f},
             Compressor{"VANTLE.BassComp", 0, 0.5f, -9.5f, 3.0f},
             Compressor{"VANTLE.BlueComp", 3, 0.5f, -28.15f, 5.0f},
             Compressor{"LA2AComp", 2, 0.4f, -8.0f, 2.5f},
         }) {
        SCOPED_TRACE(testing::Message() << key << " at " << value);
        FxPlayer player(key);
        player.fx().setParameter(knob, value);
        player.settle();
        // At -60 dB these compressors do not act, so this is their fixed gain. Subtracting it
        // leaves just the reduction.
        const float plain = gainDbAtEnd(player, steady(-60.0f, 1.0f));
        for (const float levelDb : {thresholdDb - 1.0f, thresholdDb + 3.0f, thresholdDb + 8.0f}) {
            // With a ratio of 5, a level 8 dB over the threshold must come down by 8 * (1 - 1/5) =
            // 6.4 dB, and one below it by nothing.
            const float over = std::max(0.0f, levelDb - thresholdDb);
            // Between two peaks the detector has already let go a little.
            EXPECT_NEAR(gainDbAtEnd(player, steady(levelDb, 1.0f)) - plain,
                        over * (1.0f / ratio - 1.0f), 0.8f)
                << levelDb;
        }
    }
}

TEST(Compressors, countAmplitudesInTheSoftOne) {
    FxPlayer player("BlueComp");  // five parts more come out as one
    player.settle();
    const float threshold = dbToGain(-22.0f);
    const float plain = gainDbAtEnd(player, steady(-60.0f, 1.0f));
    // This one divides the excess in amplitude, not in decibels: five times the threshold comes
    // out as 1 + 4 / 5 = 1.8 times.
    for (const float times : {2.0f, 5.0f}) {
        const float heard = gainDbAtEnd(player, steady(gainToDb(times * threshold), 1.0f)) - plain;
        EXPECT_NEAR(dbToGain(heard) * times, 1.0f + (times - 1.0f) / 5.0f, 0.05f);
    }
}

TEST(Compressors, takeTheirTime) {
    struct Case {
        const char* key;
        float attackMs;
        float releaseMs;
        float ratio;
    };
    for (const auto& [key, attackMs, releaseMs, ratio] : {
             Case{"VANTLE.RedComp", 5.0f, 235.0f, 6.683f},
             Case{"VANTLE.BBEOpticalComp", 10.0f, 400.0f, 23.71f},
             Case{"VANTLE.BassComp", 10.0f, 100.0f, 5.0f},
             Case{"LA2AComp", 10.0f, 80.0f, 2.5f},
         }) {
        SCOPED_TRACE(key);
        FxPlayer player(key);
        player.settle();
        // The loud half second from 0.5 to 1.0 shows the attack at its start and the release after
        // its end.
        const Sound in = steady(-60.0f, 0.5f) + steady(0.0f, 0.5f) + steady(-60.0f, 0.5f);
        const Sound out = player.play({in}, 64)[0];
        const auto gainDb = [&](float seconds) {
            const auto i = static_cast<std::size_t>(seconds * 44100.0f);
            return gainToDb(out[i] / in[i]);
        };
        const float held = gainDb(0.99f);
        // Without a clear reduction the two times below could not be told from noise, so the case
        // stops here.
        ASSERT_LT(held, gainDb(0.49f) - 3.0f);
        // After its attack time the detector has reached 63 % of the level, 4 dB less than all of
        // it; after half its release time 61 % are left.
        const float perDb = 1.0f - 1.0f / ratio;
        EXPECT_NEAR(gainDb(0.5f + 0.001f * attackMs), held + 4.0f * perDb, 0.5f);
        // The factor 0.0005 turns milliseconds into half the release time in seconds; 61 % is 4.34
        // dB down.
        EXPECT_NEAR(gainDb(1.0f + 0.0005f * releaseMs), held + 4.34f * perDb, 0.5f);
    }
}

TEST(Compressors, neverPushTheSoundUpWhenTurned) {
    FxPlayer player("VANTLE.RedComp");
    player.fx().setParameter(0, 0.0f);
    player.fx().setParameter(1, 0.0f);
    player.settle();
    // The detector first gets half a second to settle on the level, so that what follows comes
    // from the knob alone.
    player.play({steady(-12.0f, 0.5f)}, 64);
    player.fx().setParameter(1, 1.0f);  // the threshold falls by 36 dB
    // The maximum covers the whole passage, including the moment of the turn, and leaves 0.1 dB of
    // room above the input.
    EXPECT_LE(std::ranges::max(player.play({steady(-12.0f, 0.5f)}, 64)[0]), dbToGain(-11.9f));
}

TEST(Gates, openEachBandAtItsThreshold) {
    struct Case {
        const char* key;
        float knob;
        float lowDb;
        float highDb;
    };
    for (const auto& [key, knob, lowDb, highDb] : {
             Case{"Noisegate", 0.0f, -80.0f, -80.0f},
             Case{"Noisegate", 1.0f, -52.0f, -52.0f},
             Case{"olvex.noisegate", 0.0f, -90.5f, -90.5f},
             Case{"olvex.noisegate", 1.0f, -52.0f, -52.0f},
         }) {
        SCOPED_TRACE(testing::Message() << key << " at " << knob);
        // One decibel below the threshold a band must stay shut, and one above it must open.
        for (const float aside : {-1.0f, 1.0f}) {
            FxPlayer player(key);
            player.fx().setParameter(0, knob);
            player.settle();
            // A standing level is all low band, one that turns with every sample nearly all high.
            EXPECT_EQ(gainDbAtEnd(player, steady(lowDb + aside, 1.0f)) > -1.0f, aside > 0.0f);
            Sound highest = steady(highDb + aside, 1.0f);
            // Turning every other sample over makes the highest frequency there is, half the
            // sample rate, at an unchanged level.
            for (std::size_t i = 0; i < highest.size(); i += 2) highest[i] *= -1.0f;
            EXPECT_EQ(gainDbAtEnd(player, highest) > -2.0f, aside > 0.0f);
        }
    }
}

TEST(Gates, listenToTheStartOfTheChain) {
    const auto play = [](float key, float sound, bool hasKey) {
        const auto gate = createEffect("Noisegate");
        gate->setEnabled(true);
        std::array<float, 64> keys, in, out{};
        // The effect takes lists of channel pointers, so each single channel needs a pointer
        // variable whose address can be passed.
        float *keyAt = keys.data(), *inAt = in.data(), *outAt = out.data();
        // 1000 blocks of 64 are 64000 samples, enough for the gate to finish moving.
        for (int block = 0; block < 1000; ++block) {
            keys.fill(key);
            in.fill(sound);
            gate->process({1, 64, &inAt, &outAt, hasKey ? &keyAt : nullptr});
        }
        return out.back() / sound;
    };
    EXPECT_NEAR(play(0.1f, 1e-6f, true), 1.0f, 0.01f);
    // The sound is loud but the key is quiet, so the gate has to close: the key decides, not the
    // sound it passes.
    EXPECT_NEAR(play(1e-6f, 0.1f, true), 0.0f, 0.01f);
    // Without a key the pointer is null and the gate goes by its own input.
    EXPECT_NEAR(play(0.0f, 0.1f, false), 1.0f, 0.01f);
    EXPECT_NEAR(play(0.0f, 1e-6f, false), 0.0f, 0.01f);
}

TEST(FxVolume, glides) {
    FxPlayer player("VANTLE.Volume");
    player.settle();
    // The player is shared, so each call glides on from the gain the one before it ended with, and
    // their order matters.
    const auto gainAfter = [&](float volume, float seconds) {
        player.fx().setParameter(0, volume);
        return dbToGain(gainDbAtEnd(player, steady(0.0f, seconds)));
    };
    EXPECT_NEAR(gainAfter(0.5f, 1.0f), 0.296f, 0.001f);
    // 1000 samples are one time constant: e^-1 = 0.368 of the old gain is left, 0.296 * 0.368 =
    // 0.109.
    EXPECT_NEAR(gainAfter(0.0f, 1000.0f / 44100.0f), 0.296f * 0.368f, 0.002f);
    EXPECT_LT(gainAfter(0.0f, 0.3f), 1e-4f);
    // On the way up 4600 samples are 4.6 time constants, which leave about 1 % to go.
    EXPECT_NEAR(gainAfter(1.0f, 4600.0f / 44100.0f), 0.9888f, 0.002f);
}
