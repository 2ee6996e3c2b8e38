/*
 * Checks the stages of an amplifier mostly by their frequency response: a stage settles, receives
 * an impulse, and its gain at one frequency is computed from what comes out. The expected gains
 * come from a model of three bands fed with table rows, or from plain decibel figures. The power
 * supply gets a steady level instead. The stages depend on the global g_sampleRate, so a test sets
 * it before it builds a stage or tells it of the change.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <vector>

#include "dsp/amp/GainKnob.h"
#include "dsp/amp/PowerSupply.h"
#include "dsp/amp/Tonestack.h"
#include "dsp/cabinets/MicSim.h"
#include "dsp/math/gain.h"
#include "dsp/sampleRate.h"

namespace {

constexpr float kRates[] = {32000.0f, 44100.0f, 96000.0f};

class AmpStages : public testing::Test {
protected:
    // The rate is global and would carry over into later tests; TearDown also runs when an
    // assertion has ended the test early.
    void TearDown() override { g_sampleRate = 44100.0f; }
};

/// The gain of a running stage at one frequency, once its knobs have arrived.
template <class Stage>
float gainAt(Stage& stage, float hz) {
    // The silence carries the knobs to their targets before the impulse arrives, as a gain still
    // moving would blur the result. The same stage may be measured several times in a row.
    std::array<float, 512> silence = {};
    stage.process(silence.data(), silence.data(), static_cast<int>(silence.size()));
    const double step = 2.0 * std::numbers::pi * hz / g_sampleRate;
    // 32768 samples last 0.34 s even at 96 kHz; a response that rang on longer would be cut off
    // and the gain would come out wrong.
    std::vector<float> impulse(1 << 15);
    impulse[0] = 1.0f;
    stage.process(impulse.data(), impulse.data(), static_cast<int>(impulse.size()));
    std::complex<double> sum;
    // This is the Fourier sum at exactly hz, which need not fall on a bin of a transform.
    for (std::size_t i = 0; i < impulse.size(); ++i) {
        sum += static_cast<double>(impulse[i]) * std::polar(1.0, -step * static_cast<double>(i));
    }
    return static_cast<float>(std::abs(sum));
}

/// Three bands as the tables describe them.
double bandsAt(const BandPoint& row, double hz) {
    const double rate = g_sampleRate;
    // The response of y = (1 - pole) * x + pole * y1, which has a gain of 1 at 0 Hz.
    const auto lowPass = [&](double cutoff) {
        const double pole = std::exp(-2.0 * std::numbers::pi * cutoff / rate);
        return (1.0 - pole) / (1.0 - pole * std::polar(1.0, -2.0 * std::numbers::pi * hz / rate));
    };
    const auto lower = lowPass(row.lowerHz);
    const auto upper = lowPass(row.upperHz);
    const double low = row.low, middle = row.middle, high = row.high;
    // The three bands add up to the input, since lower + (upper - lower) + (1 - upper) = 1, so
    // equal gains give a flat response.
    return std::abs(low * lower + middle * (upper - lower) + high * (1.0 - upper));
}

}  // namespace

TEST_F(AmpStages, gainKnobGlidesToItsTableAtAnyRate) {
    constexpr GainKnobTable table = {{{0.0f, 0.0f, 0.0035f, 510.0f, 3690.0f},
                                      {0.1f, 0.2f, 0.3f, 100.0f, 2000.0f},
                                      {0.3f, 0.6f, 0.5f, 100.0f, 2000.0f},
                                      {0.5f, 0.7f, 0.5f, 100.0f, 1180.0f},
                                      {0.8f, 0.4f, 1.0f, 60.0f, 1030.0f}}};
    // The five rows stand at knob positions 0, 0.25, 0.5, 0.75 and 1. 0.375 lies halfway between
    // the second and third, so low is (0.1 + 0.3) / 2 = 0.2 and middle (0.2 + 0.6) / 2 = 0.4. A
    // position of 7 is held at the last row.
    const std::pair<float, BandPoint> cases[] = {
        {0.375f, {0.2f, 0.4f, 0.4f, 100.0f, 2000.0f}}, {1.0f, table[4]}, {7.0f, table[4]}};
    for (const float rate : kRates) {
        g_sampleRate = rate;
        for (const auto& [knob, row] : cases) {
            GainKnob gain;
            gain.setKnobData(table);
            gain.setKnobPosition(knob);
            std::array<float, 64> silence = {};
            // 64,000 samples, 0.67 s at 96 kHz, let the glide finish, which the short silence in
            // gainAt might not.
            for (int i = 0; i < 1000; ++i) gain.process(silence.data(), silence.data(), 64);
            for (const float hz : {50.0f, 700.0f, 5000.0f}) {
                EXPECT_NEAR(gainAt(gain, hz), bandsAt(row, hz), 2e-4) << knob << " at " << rate;
            }
        }
    }
}

TEST_F(AmpStages, toneStackPlaysMeasuredPoints) {
    struct Case {
        float bass, middle, treble;
        BandPoint row;
    };
    constexpr Case cases[] = {
        {0.0f, 0.0f, 0.0f, {0.401063f, 0.0f, 0.0f, 604.0f, 2856.0f}},
        {0.5f, 0.5f, 0.5f, {0.763561f, 0.219561f, 0.651561f, 200.0f, 1800.0f}},
        {1.0f, 1.0f, 1.0f, {0.753888f, 0.273888f, 1.057888f, 160.0f, 1720.0f}},
        {0.0f, 1.0f, 0.0f, {0.483315f, 0.771315f, 0.421315f, 540.0f, 660.0f}},
    };
    for (const float rate : kRates) {
        g_sampleRate = rate;
        for (const Case& point : cases) {
            // No type is set, so the rows above belong to the model a new Tonestack starts with.
            Tonestack tone;  // "JCM800"
            tone.setControls(point.bass, point.middle, point.treble);
            for (const float hz : {50.0f, 700.0f, 5000.0f}) {
                EXPECT_NEAR(gainAt(tone, hz), bandsAt(point.row, hz), 2e-4);
            }
        }
    }
}

TEST_F(AmpStages, knobsOfEveryToneStackDoWhatTheySay) {
    for (int type = 0; type <= Tonestack::Route66; ++type) {
        // Gives the decibels gained at hz when one knob goes from its place in `from` to full. The
        // array is a copy, so each call starts from its own positions.
        const auto change = [&](std::array<float, 3> from, int knob, float hz) {
            Tonestack tone;
            tone.setType(type);
            tone.setControls(from[0], from[1], from[2]);
            const float before = gainAt(tone, hz);
            from[knob] = 1.0f;
            tone.setControls(from[0], from[1], from[2]);
            return gainToDb(gainAt(tone, hz) / before);
        };
        SCOPED_TRACE(type);
        // Without a bass knob the gain may stay the same, which is exactly 0 dB; hence the
        // comparison for bass allows equality.
        const float bassDb = type == Tonestack::Dlx57 ? 0.0f : 3.0f;  // has no bass knob
        EXPECT_GE(change({0.0f, 0.5f, 0.5f}, 0, 80.0f), bassDb);
        EXPECT_GT(change({0.5f, 0.0f, 0.5f}, 1, 600.0f), 3.0f);
        EXPECT_GT(change({0.5f, 0.5f, 0.0f}, 2, 5000.0f), 5.0f);
    }
}

TEST_F(AmpStages, supplySagsUnderLoad) {
    for (const float rate : kRates) {
        g_sampleRate = rate;
        PowerSupply supply;
        supply.setParameters(0.005f, 10.0f, 0.25f, 6.5f);
        // One second of samples at each rate, so the load lasts equally long.
        std::vector<float> steady(static_cast<std::size_t>(rate), 0.5f);
        supply.process(steady.data(), steady.data(), static_cast<int>(steady.size()));
        // The first sample passes at full level because the supply has not sagged yet.
        EXPECT_FLOAT_EQ(steady[0], 0.5f);
        EXPECT_NEAR(steady.back(), 0.5f * 0.57692f, 1e-3f);
    }
}

TEST_F(AmpStages, microphoneKeepsItsColourAtAnyRate) {
    MicSim mic;
    EXPECT_FLOAT_EQ(gainAt(mic, 135.0f), 1.0f);
    mic.setMicType(3);  // there is none
    EXPECT_FLOAT_EQ(gainAt(mic, 135.0f), 1.0f);
    mic.setMicType(MicSim::C414B);
    for (const float rate : kRates) {
        g_sampleRate = rate;
        // The same microphone lives through all rates, so it must be told after g_sampleRate has
        // changed.
        mic.onSampleRateChanged();
        EXPECT_EQ(mic.name(), L"C 414B");
        // Peaks of 6.5 dB at 135 Hz and -1.5 dB at 6500 Hz above a high-pass at 60 Hz, Q 0.65.
        EXPECT_NEAR(gainToDb(gainAt(mic, 135.0f)), 6.5f - 0.5f, 0.15f) << rate;
        // The high-pass takes about 0.5 dB at 135 Hz, hence the 6.0 dB expected there, but next to
        // nothing here.
        EXPECT_NEAR(gainToDb(gainAt(mic, 6500.0f)), -1.5f, 0.15f) << rate;
    }
}
