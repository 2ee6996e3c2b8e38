/*
 * Measures sine tones and silence with loudness() and compares the results with known figures, at
 * two sample rates.
 */
#include "measure/loudness.h"

#include <gtest/gtest.h>

#include <cmath>

#include "measure/tone.h"

using Channels = std::vector<std::vector<float>>;

/// Figures from the standard and from EBU Tech 3341.
TEST(loudness, agreesWithTheStandard) {
    for (const float rate : {44100.0f, 48000.0f}) {
        SCOPED_TRACE(rate);
        const auto tone = [rate](float db, float seconds) {
            return sineTone(997.0f, seconds, rate, std::pow(10.0f, db / 20.0f));
        };
        // A sine at full scale has half the power of a square wave: 10 * log10(0.5) = -3.01.
        EXPECT_NEAR(loudness(Channels{tone(0, 20)}, rate), -3.01, 0.05);
        // The second channel doubles the power and makes up for those 3.01 dB.
        EXPECT_NEAR(loudness(Channels{tone(-23, 20), tone(-23, 20)}, rate), -23.0, 0.05);

        // Neither pauses nor quiet parts count.
        std::vector<float> changing;
        // The absolute gate at -70 drops the first part, the relative one, 10 below the mean, both
        // parts at -36.
        for (const auto& [db, seconds] :
             {std::pair{-72.0f, 10.0f}, {-36.0f, 10.0f}, {-23.0f, 60.0f}, {-36.0f, 10.0f}}) {
            const auto part = tone(db, seconds);
            changing.insert(changing.end(), part.begin(), part.end());
        }
        EXPECT_NEAR(loudness(Channels{changing, changing}, rate), -23.0, 0.1);
    }
    // Silence leaves no block above the gate.
    EXPECT_EQ(loudness(Channels{std::vector<float>(44100)}, 44100), -INFINITY);
}
