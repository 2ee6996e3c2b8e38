/*
 * Runs the oscillator for whole seconds and judges the waves by their zero crossings, extremes and
 * symmetry. Rate and depth glide to new settings, so each oscillator first runs until it has
 * settled, and a test that resets the phase or moves the stereo offset lets another stretch go by
 * before it measures. The sine approximation is tested on its own at the end.
 */
#include "dsp/envelopes/Lfo.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "dsp/math/sine.h"

namespace {

// A sample of exactly 0 counts as risen, so a wave that pauses there is not counted twice.
int risesThroughZero(const std::vector<float>& wave) {
    int rises = 0;
    for (std::size_t i = 1; i < wave.size(); ++i) rises += wave[i - 1] < 0.0f && wave[i] >= 0.0f;
    return rises;
}

Lfo running(int waveform, float sampleRate, float hz) {
    Lfo lfo;
    lfo.setSampleRate(sampleRate);
    lfo.setWaveform(waveform);
    lfo.setRate(hz);
    lfo.setDepth(1.0f);
    // One second, thrown away. It leaves the phase wherever the glide ended, so callers must not
    // expect a start at 0.
    std::vector<float> settling(static_cast<std::size_t>(sampleRate));
    lfo.process(settling.data(), static_cast<int>(settling.size()));
    return lfo;
}

}  // namespace

TEST(Lfo, keepsItsRateInEveryWaveform) {
    for (const float sampleRate : {32000.0f, 44100.0f, 96000.0f}) {
        for (int waveform = 0; waveform < Lfo::WaveformCount; ++waveform) {
            Lfo lfo = running(waveform, sampleRate, 3.0f);
            std::vector<float> left(static_cast<std::size_t>(10 * sampleRate)), right(left);
            lfo.processStereo(left.data(), right.data(), static_cast<int>(left.size()));
            for (const auto* wave : {&left, &right}) {
                // Ten seconds at 3 Hz; one more or less depends on where in the period the window
                // begins.
                EXPECT_NEAR(risesThroughZero(*wave), 30, 1) << waveform << " at " << sampleRate;
                const auto [lowest, highest] = std::ranges::minmax(*wave);
                EXPECT_NEAR(lowest, -1.0f, 0.21f);
                EXPECT_NEAR(highest, 1.0f, 0.21f);
                EXPECT_LE(std::max(-lowest, highest), 1.0001f);
            }
        }
    }
}

TEST(Lfo, theDutyMovesTheTopOfATriangle) {
    for (const auto& [knob, share] : {std::pair{0.0f, 0.2}, {0.5f, 0.5}, {1.0f, 0.8}}) {
        Lfo lfo = running(Lfo::Triangle, 44100.0f, 1.0f);
        lfo.setDuty(knob);
        lfo.resetPhase();
        std::vector<float> wave(44100);
        lfo.process(wave.data(), 22050);  // rate and depth rise again
        lfo.process(wave.data(), 44100);
        const auto bottom = std::ranges::min_element(wave) - wave.begin();
        const auto top = std::ranges::max_element(wave) - wave.begin();
        // The window holds one period but may begin anywhere. If the bottom is at 33000 and the
        // top at 11000, the difference is about -0.5, and adding 1 gives the rise across the seam.
        const double rise = std::fmod(1.0 + (top - bottom) / 44100.0, 1.0);
        EXPECT_NEAR(rise, share, 0.01);
    }
}

TEST(Lfo, theRightSideRunsAhead) {
    Lfo lfo = running(Lfo::Sine, 44100.0f, 2.0f);
    lfo.setStereoOffset(0.25f);
    std::vector<float> left(44100), right(left);
    lfo.processStereo(left.data(), right.data(), 44100);
    lfo.processStereo(left.data(), right.data(), 44100);
    for (std::size_t i = 0; i + 6000 < left.size(); i += 100) {
        EXPECT_NEAR(right[i] * right[i] + left[i] * left[i], 1.0f, 0.01f);  // a quarter: the cosine
        // At 2 Hz a period has 22050 samples, so a quarter is 5512.5. The loop ends 6000 early to
        // keep this index inside.
        EXPECT_NEAR(right[i], left[i + 5512], 0.01f);
    }
}

TEST(Lfo, standsStillAtNoRate) {
    for (int waveform = 0; waveform < Lfo::WaveformCount; ++waveform) {
        Lfo lfo = running(waveform, 44100.0f, 0.0f);
        std::vector<float> left(44100), right(left);
        lfo.processStereo(left.data(), right.data(), 44100);  // the right pulse arrives as well
        lfo.processStereo(left.data(), right.data(), 44100);
        EXPECT_NEAR(left.front(), left.back(), 1e-3f) << waveform;
        EXPECT_NEAR(right.front(), right.back(), 1e-3f) << waveform;
    }
}

TEST(SineOfTurns, isASine) {
    for (double turns = -300.0; turns < 300.0; turns += 0.0371) {
        const auto given = static_cast<float>(turns);
        // Compared at the rounded value: near 300 a float can be off by 1.5e-5 turns, about 1e-4
        // in the angle, far more than the error allowed.
        EXPECT_NEAR(sineOfTurns(given), std::sin(2.0 * std::numbers::pi * given), 4e-7);
    }
}
