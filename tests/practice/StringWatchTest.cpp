/*
 * Tests what the tuner shows for plucked strings under harsh conditions: stopped strings, soft
 * ones after loud ones, hum, and notes too faint to count. An Ear feeds a TunerModel in blocks of
 * 512 frames and gives back the reading after each, so a time in the sound becomes an index into
 * the readings. Its model lives on between calls, which lets a test check what one note leaves
 * behind for the next.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "measure/PluckedString.h"
#include "practice/tuner/TunerModel.h"

namespace {

constexpr float kRateHz = 44100.0f;

struct Ear {
    // The model needs its format and has to be active before it hears a sound.
    Ear() {
        SystemParam format;
        format.sampleRate = static_cast<int32_t>(kRateHz);
        model.PushFormat(format, kAllChanged);
        model.Activate();
    }
    /// What is shown after each block.
    std::vector<TunerReading> hear(std::span<const float> sound) {
        constexpr int32_t kFrames = 512;
        std::vector<TunerReading> shown;
        AutoBuffer in, out;
        // Reading i comes after (i + 1) * 512 frames. A rest shorter than a block is not played.
        for (; sound.size() >= kFrames; sound = sound.subspan(kFrames)) {
            std::ranges::copy(sound.first(kFrames), in.resize(kFrames));
            model.Process({.channels = 1, .inputs = &in, .outputs = &out});
            shown.push_back(model.stringReading());
        }
        return shown;
    }
    TunerModel model;
};

/// Stopped after `ringsFor`, over the hiss of an interface.
std::vector<float> pluck(float hz, float strength, float ringsFor, float seconds) {
    std::vector<float> sound(static_cast<std::size_t>(seconds * kRateHz));
    // A fixed seed gives the same hiss on each run.
    std::minstd_rand random(7);
    for (float& sample : sound) sample = std::uniform_real_distribution(-3e-4f, 3e-4f)(random);
    // Has to follow the loop, which overwrites the samples, while this adds to them.
    PluckedString(hz, 0, strength, false, kRateHz).addTo(sound, ringsFor);
    return sound;
}

}  // namespace

TEST(StringWatch, aTrueStringThatIsStoppedNeverReadsFalse) {
    for (const float hz : {82.407f, 110.0f, 146.832f, 195.998f, 246.942f, 329.628f}) {
        // One ear for six plucks, so each starts from what the last one left, except where it
        // listens anew.
        Ear ear;
        for (int round = 0; round < 6; ++round) {
            SCOPED_TRACE(testing::Message() << hz << " Hz, pluck " << round);
            if (round % 3 == 2) ear.model.listenAnew();
            // From 0.6 to 1.165 s, so the string still rings at the half second that is checked
            // below.
            const float ringsFor = 0.6f + 0.113f * static_cast<float>(round);
            const float pause = round % 2 ? 0.3f : 1.2f;  // some come while the frame still empties
            const auto shown =
                ear.hear(pluck(hz, round % 2 ? 0.1f : 0.4f, ringsFor, ringsFor + pause));
            // 22050 / 512 gives reading 43, which is shown 0.51 s after the pluck.
            EXPECT_TRUE(shown[static_cast<std::size_t>(0.5f * kRateHz / 512)].isPitch);
            EXPECT_FALSE(shown.back().isPitch);
            float worstCents = 0.0f;
            for (const TunerReading& one : shown) {
                // A zero means that no pitch has been found yet, and it has no logarithm. Readings
                // held after the string stops do count.
                if (one.hz == 0.0f) continue;
                // In cents: 110.064 Hz for a string of 110 Hz is 1 cent off, just at the limit.
                worstCents = std::max(worstCents, std::abs(1200.0f * std::log2(one.hz / hz)));
            }
            EXPECT_LT(worstCents, 1.0f);
        }
    }
}

TEST(StringWatch, aSoftStringIsHeardAfterALoudOneAndHumIsNot) {
    constexpr float kHumHz = 50.0f, kE2 = 82.407f;
    for (const float pause : {0.3f, 1.0f, 4.0f}) {
        SCOPED_TRACE(testing::Message() << "after " << pause << " s");
        Ear ear;
        std::vector<float> sound = pluck(110.0f, 0.3f, 1.0f, 1.0f + pause);
        const std::vector<float> soft = pluck(kE2, 0.01f, 0.8f, 4.0f);
        const std::size_t softFrom = sound.size();
        sound.insert(sound.end(), soft.begin(), soft.end());
        // The hum goes over the joined sound with one running index, so it has no break where the
        // soft string begins.
        for (int i = 0; float& sample : sound) {
            sample +=
                0.001f * std::sin(2.0f * 3.14159265f * kHumHz * static_cast<float>(i++) / kRateHz);
        }
        const auto shown = ear.hear(sound);
        // Half a second into the soft string, which rings for 0.8 s. With a pause of 0.3 s that is
        // about frame 79380, reading 155.
        const TunerReading& ofSoft = shown[(softFrom + 22050) / 512];
        EXPECT_TRUE(ofSoft.isPitch);
        EXPECT_NEAR(ofSoft.hz, kE2, 0.1f);
        // By now there has been only hiss and hum for about 3 s, and the hum must not pass for a
        // string.
        EXPECT_FALSE(shown.back().isPitch);
    }
}

TEST(StringWatch, aQuietStringIsReadOverTheHumOfAnAmp) {
    constexpr std::tuple<float, float, float> kCases[] = {{195.998f, 50.0f, 0.0003f},
                                                          {246.942f, 50.0f, 0.0003f},
                                                          {246.942f, 60.0f, 0.0003f},
                                                          {146.832f, 60.0f, 0.0009f},
                                                          {195.998f, 50.0f, 0.0009f}};
    for (const auto& [hz, humHz, hum] : kCases) {
        SCOPED_TRACE(testing::Message() << hz << " Hz over " << humHz << " Hz");
        // Rings for longer than the sound lasts, so there is a pitch to read up to the end.
        std::vector<float> sound = pluck(hz, 0.03f, 5.0f, 3.0f);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            // Overtones of the hum come close to the strings: the fourth of 50 Hz is 200 Hz, 4 Hz
            // from the string at 195.998. Each is weaker by its number, so the fifth has a fifth
            // of the level.
            for (int harmonic = 1; harmonic <= 5; ++harmonic) {
                const double turns = harmonic * humHz * static_cast<double>(i) / kRateHz;
                sound[i] += hum / harmonic * static_cast<float>(std::sin(2 * M_PI * turns));
            }
        }
        Ear ear;
        const auto shown = ear.hear(sound);
        // Of 258 readings the first 86, about a second, are left out, as the tuner may still be
        // settling.
        for (std::size_t i = shown.size() / 3; i < shown.size(); ++i) {
            ASSERT_NEAR(shown[i].hz, hz, 0.3f) << "after " << i * 512 / kRateHz << " s";
        }
    }
}

TEST(StringWatch, listeningAnewKnowsNothingOfTheNoteBefore) {
    Ear ear;
    EXPECT_TRUE(ear.hear(pluck(110.0f, 0.4f, 1.0f, 1.0f)).back().isPitch);
    ear.model.listenAnew();
    // The reading is cleared at once, before another block comes in.
    EXPECT_EQ(ear.model.stringReading().hz, 0.0f);
    for (const TunerReading& one : ear.hear(std::vector<float>(44100))) ASSERT_EQ(one.hz, 0.0f);
}

TEST(StringWatch, eachThresholdCanShutOutAFaintNote) {
    std::vector<float> faint(44100);
    for (int i = 0; float& sample : faint) {
        // A pure sine, with no harmonics that could speak for it.
        sample = 0.002f * std::sin(2.0f * 3.14159265f * 220.0f * static_cast<float>(i++) / kRateHz);
    }
    const auto isHeard = [&](float detection, float noHarmonic, float reset) {
        Ear ear;
        ear.model.SetDetectionThreshold(detection);
        ear.model.SetNoHarmonicThreshold(noHarmonic);
        ear.model.SetResetNoHarmonicThreshold(reset);
        return ear.hear(faint).back().isPitch;
    };
    // Each line changes one threshold of the line before and turns the answer round, so each of
    // the three is seen to matter.
    EXPECT_TRUE(isHeard(0.5f, 0.0f, 0.2f));
    EXPECT_FALSE(isHeard(0.5f, 1.0f, 0.2f));
    EXPECT_TRUE(isHeard(0.024f, 1.0f, 0.2f));
    EXPECT_FALSE(isHeard(0.024f, 1.0f, 1.0f));
}
