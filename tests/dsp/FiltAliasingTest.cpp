/*
 * Measures the gain of the anti-aliasing filter straight from its taps, which run at the sample
 * rate times the oversampling factor. The rate is the global g_sampleRate, so each case sets it
 * before it builds a filter, and each test puts 44100 back for those that follow. The second test
 * compares filters with and without the make-up for averaging, so their common shape cancels out.
 */
#include "dsp/resampling/FiltAliasing.h"

#include <gtest/gtest.h>

#include "response.h"

// The corners within a few percent, and nothing above them.
TEST(FiltAliasing, cutsAboveHearingAtAnyRate) {
    struct Case {
        float rate;
        int factor;
        double gain, passHz, stopHz;  // -3 dB and -40 dB
    };
    // clang-format off
    constexpr Case kCases[] = {
        {44100,  2, 1.0766, 15100, 21300},
        {44100,  3, 0.9943, 14850, 20800},
        {48000,  2, 1.0766, 15100, 21300},
        {48000,  3, 0.9943, 14850, 20800},
        {88200,  2, 1.0766, 15100, 21300},
        {96000,  2, 1.0766, 15100, 21300},
        {96000,  3, 0.9943, 14850, 20800},
        {32000,  2, 0.9257, 13300, 16200},
        {22050,  2, 1.0731, 10500, 13600},
        {50000,  2, 1.0766, 15100, 21300},
        {192000, 2, 1.0766, 15100, 21300},
    };
    // clang-format on
    for (const Case& c : kCases) {
        g_sampleRate = c.rate;
        FiltAliasing filter;
        filter.setOversampling(c.factor);
        const double rate = c.rate * c.factor;
        const auto& taps = filter.taps();
        const auto decibelsAt = [&](double hz) {
            // Divided by the expected gain at 0 Hz, so that the corners are relative to the
            // passband and 0 dB also confirms c.gain.
            return decibels(gainAt(taps, hz, rate) / c.gain);
        };
        SCOPED_TRACE(testing::Message() << c.rate << " Hz times " << c.factor);
        EXPECT_NEAR(decibelsAt(0.0), 0.0, 0.01);
        EXPECT_GT(decibelsAt(0.98 * c.passHz), -3.0);
        EXPECT_LT(decibelsAt(1.02 * c.passHz), -3.0);
        for (double hz = 1.01 * c.stopHz; hz < rate / 2; hz += 100.0) {
            EXPECT_LT(decibelsAt(hz), -39.0) << hz;
        }
    }
    g_sampleRate = 32000.0f;
    FiltAliasing filter;
    filter.setOversampling(3);
    // At 32000 Hz a factor of 3 is not taken; the filter settles for 2.
    EXPECT_EQ(filter.oversampling(), 2);
    g_sampleRate = 44100.0f;
}

// The mean of two samples is late by half a sample, and weaker by the cosine of half the angle.
TEST(FiltAliasing, makesUpForTheMeanOfTwoSamples) {
    for (const float rate : {44100.0f, 32000.0f, 48000.0f, 96000.0f}) {
        g_sampleRate = rate;
        FiltAliasing plain, sharp, half;
        sharp.makeUpForMean(1.0f);
        half.makeUpForMean(0.5f);
        const double doubled = 2.0 * rate;
        const auto decibelsAt = [=](const FiltAliasing& filter, double hz) {
            return decibels(gainAt(filter.taps(), hz, doubled));
        };
        for (double hz = 0.0; hz <= 8000.0; hz += 500.0) {
            SCOPED_TRACE(testing::Message() << hz << " Hz at " << rate);
            // At 8000 Hz and a doubled rate of 88200 Hz the mean loses about 0.36 dB; sharp must
            // add all of that, half about 0.18 dB.
            const double lost = -decibels(std::cos(std::numbers::pi * hz / doubled));
            EXPECT_NEAR(decibelsAt(sharp, hz) - decibelsAt(plain, hz), lost, 0.03);
            EXPECT_NEAR(decibelsAt(half, hz) - decibelsAt(plain, hz), 0.5 * lost, 0.05);
        }
        EXPECT_LT(decibelsAt(sharp, rate), -60.0);  // it would come down to 0 Hz
        // One tap fewer puts the centre of a symmetric filter half a sample earlier, which cancels
        // the half sample by which the mean is late.
        EXPECT_EQ(sharp.taps().size() + 1, plain.taps().size());
        EXPECT_FLOAT_EQ(sharp.taps().front(), sharp.taps().back());
    }
    g_sampleRate = 44100.0f;
}
