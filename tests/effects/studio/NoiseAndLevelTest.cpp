/*
 * Tests effects that remove noise or control level: hum filters, gates, automatic gain, and a
 * limiter with dither. Hum filters are measured with sines on and between the harmonics, and the
 * gates are compared with a model that is computed sample by sample beside them. For the automatic
 * gain the tests play phrases of known peak and read parameters and meters back, so the order of
 * playing and reading matters. Dither is obtained by playing silence and is judged by its
 * statistics and its spectrum.
 */
#include "studio.h"

using namespace studio;

namespace {

using HumFilters = studio::Test;
using StudioGates = studio::Test;
using AutoGain = studio::Test;
using Limiter = studio::Test;

/// Notes that grow louder up to `loudest`, then softer again.
Sound phrase(float loudest) {
    Sound sound;
    // The third note alone reaches `loudest`, so the peak of a phrase is known and lies in its
    // middle.
    for (const float share : {0.3f, 0.7f, 1.0f, 0.2f, 0.5f}) {
        const Sound note = sineTone(220, 0.2f, g_sampleRate, share * loudest);
        sound.insert(sound.end(), note.begin(), note.end());
    }
    return sound;
}

/// Of silence, in steps of 16 bits.
Sound dither(float type, float shape, float amplitude = 0.0f) {
    FxPlayer player =
        playerOf("mastering.Dithering", {{3, 1}, {4, type}, {6, amplitude}, {7, shape}});
    Sound out = play(player, Sound(1 << 16));
    for (float& sample : out) sample *= 32768.0f;
    return out;
}

double meanPower(const Sound& sound, double hz) {
    constexpr std::size_t kLength = 256;
    double sum = 0.0;
    for (std::size_t at = 0; at < sound.size(); at += kLength) {
        // Each block needs its full 256 samples, so the length has to be a multiple of that; the
        // 65536 samples of dither() give 256 blocks. Squares are averaged because the level of
        // noise in a single block scatters widely.
        sum += std::pow(toneLevel(std::span(sound).subspan(at, kLength), hz, 44100.0), 2.0);
    }
    return sum * kLength / static_cast<double>(sound.size());
}

}  // namespace

TEST_F(HumFilters, lowerTheHarmonicsOfTheMainsAndRaiseWhatLiesBetween) {
    for (const auto& [value, mainsHz] : {std::pair{0.0f, 50.0f}, {1.0f, 60.0f}}) {
        FxPlayer player = playerOf("Ulvo2.HumReduct", {{0, value}});
        for (const float harmonic : {1.0f, 2.0f, 7.0f}) {
            // -7.96 dB is a factor of 0.4 and 4.08 dB one of 1.6, that is 1 - 0.6 and 1 + 0.6:
            // what a comb gives that subtracts 0.6 of the sound one mains period earlier.
            EXPECT_NEAR(gainDbAtEnd(player, sine(harmonic * mainsHz, -20, 0.1f)), -7.96, 0.05);
            EXPECT_NEAR(gainDbAtEnd(player, sine((harmonic + 0.5f) * mainsHz, -20, 0.1f)), 4.08,
                        0.05);
        }
    }
    // A period of 60 Hz is exactly 735 samples at 44100 Hz but 533.33 at 32000 Hz, where a delay
    // of whole samples misses the harmonics slightly; the second limit is looser.
    for (const auto& [rate, mostDb] : {std::pair{44100.0f, -80.0f}, {32000.0f, -30.0f}}) {
        g_sampleRate = rate;
        FxPlayer player = playerOf("olvex.humReduction");
        for (const float hz : {60.0f, 120.0f, 180.0f, 420.0f}) {
            EXPECT_LT(gainDbAtEnd(player, sine(hz, -20, 0.1f)), mostDb) << hz << " of " << rate;
        }
    }
}

TEST_F(StudioGates, areThreeGatesBetweenCrossovers) {
    using namespace cookbook;
    using Bands = std::array<double, 3>;
    struct Case {
        const char* key;
        Values values;
        double threshold;
        // One cutoff per band, highs first. They set how fast a gate moves, not where the bands
        // split.
        Bands openingHz, closingHz;
        // Gain of a closed gate; with 0.1 the sound is lowered by 20 dB instead of muted.
        double floor = 0.0;
        bool isKeyed = false, isHighsOnly = false;
    };
    const double half = 0.0024 * taper(0.5) + 0.0001;
    const Case cases[] = {
        {"Ulvo2.NoiseGate", {{0, 0.5f}, {1, 1}, {2, 0}}, half, {145, 77, 22}, {15, 15, 15}},
        {"Ulvo2.NoiseGate", {{0, 0.5f}, {3, 0}}, half, {106, 56, 16}, {106, 106, 106}, 0.1},
        {"Ulvo2.ISPDecimator", {{0, 1}}, gainOf(40 * taper(1) - 100), {80, 42, 12}, {80, 42, 12}},
        {"NoisegateOrrel", {}, half, {80, 42, 12}, {80, 42, 12}, 0, true},
        {"NoisegateOrrel", {{2, 1}}, half, {80, 42, 12}, {80, 42, 12}, 0, true, true},
    };
    for (const Case& gate : cases) {
        Sound in = noise(0.4f), side = noise(0.4f, 2), out(in.size()), expected;
        for (std::size_t i = 0; i < in.size(); ++i) {  // both cross the threshold
            // Over 17640 samples at 44100 Hz the input swells and fades a little over twice and
            // the side signal almost four times, so a gate that listens to the wrong one of them
            // gives a different result.
            in[i] *= 0.03f * std::abs(std::sin(0.0004f * i));
            side[i] *= 0.03f * std::abs(std::sin(0.0007f * i));
        }
        float *inAt = in.data(), *sideAt = side.data(), *outAt = out.data();
        playerOf(gate.key, gate.values)
            .fx()
            .process({1, static_cast<int>(in.size()), &inAt, &outAt, &sideAt});

        // Every filter of the model needs its own memory: 0 and 1 split the key, 2 and 3 split the
        // sound, 4 smooths the output of the highs-only case.
        std::array<double, 2> states[5] = {};
        Bands open = {gate.floor, gate.floor, gate.floor};
        for (std::size_t i = 0; i < in.size(); ++i) {
            const double x = in[i], key = gate.isKeyed ? side[i] : x;
            const double a = onePole(1000).step(key, states[0]),
                         b = onePole(300).step(key, states[1]);
            // The three parts add up to the key again, since each low pass is subtracted once and
            // added once.
            const Bands heard = {key - a, a - b, b};
            for (int band = 0; band < 3; ++band) {
                const bool opens = std::abs(heard[band]) >= gate.threshold;
                // b0 of a one-pole low pass is the share of the remaining distance covered per
                // sample, so a higher cutoff means a faster gate. In the first case the highs open
                // at 145 Hz and the lows at 22 Hz, while all three close at 15 Hz.
                const double share = onePole((opens ? gate.openingHz : gate.closingHz)[band]).b0;
                open[band] += share * ((opens ? 1.0 : gate.floor) - open[band]);
            }
            // Keyed gates split the sound with second-order low passes, although their key is
            // still split with one-pole filters.
            const double p = (gate.isKeyed ? lowPass(1000, 0.7) : onePole(1000)).step(x, states[2]);
            const double q = (gate.isKeyed ? lowPass(300, 0.7) : onePole(300)).step(x, states[3]);
            // With highs only, the part below the split passes ungated and the sum goes through
            // one more low pass. Otherwise three fully open gates give back x, because the terms
            // in p and q cancel.
            expected.push_back(gate.isHighsOnly
                                   ? onePole(1000).step(p + open[0] * (x - p), states[4])
                                   : open[0] * (x - p) + open[1] * (p - q) + open[2] * q);
        }
        // The row number is printed because keys occur more than once in the table.
        EXPECT_LT(differenceDb(expected, out), -60.0) << "row " << &gate - cases;
    }
}

TEST_F(AutoGain, bringsTheLoudestPeakToHalfOfFullScaleAndStaysThere) {
    for (const float mode : {1.0f, 2.0f}) {
        for (const int block : {32, 256}) {
            SCOPED_TRACE(testing::Message() << "mode " << mode << ", blocks of " << block);
            FxPlayer player = playerOf("Ulvo2.AutoGain", {{0, mode}, {1, 0.0f}});  // as in a preset
            // The second channel is the louder one and sets the gain for both: 0.5 / 1.6 = 0.3125,
            // the -10.1 dB expected below.
            player.play({phrase(0.1f), phrase(1.6f)}, block);
            const float position = player.fx().getParameter(2);
            EXPECT_EQ(player.fx().getParameterText(2), L"-10.1 dB");
            EXPECT_EQ(player.fx().getParameter(0), mode);

            player.play({phrase(0.01f)}, block);
            EXPECT_EQ(player.fx().getParameter(0), mode == 1.0f ? 0.0f : mode);  // the time is over
            EXPECT_EQ(player.fx().getParameter(2), position);
            // The values are dropped here; the meter checks below are about the phrases played
            // next.
            for (int id = 0; id < 4; ++id) meter(player, id);
            const auto out = player.play({phrase(0.8f), phrase(1.6f)}, block);
            // With the gain of 0.3125 the peaks become 0.8 * 0.3125 = 0.25, or -12.04 dB, and 1.6
            // * 0.3125 = 0.5, or -6.02 dB.
            EXPECT_NEAR(gainToDb(peakOf(out[0])), -12.04f, 0.05f);
            EXPECT_NEAR(gainToDb(peakOf(out[1])), -6.02f, 0.05f);
            EXPECT_NEAR(meter(player, 0), -1.94f, 0.05f);
            EXPECT_NEAR(meter(player, 3), -6.02f, 0.05f);

            player.play({phrase(3.0f)}, block);
            // One comparison covers both modes: the position has to fall in mode 2, which still
            // measures, and must not fall in mode 1, which has ended.
            EXPECT_EQ(player.fx().getParameter(2) < position - 0.01f, mode == 2.0f);
        }
    }
}

TEST_F(AutoGain, aResetEndsOnlyARunningTimedMeasurement) {
    for (const float mode : {1.0f, 2.0f}) {
        FxPlayer player = playerOf("Ulvo2.AutoGain", {{0, mode}});
        const float position = player.fx().getParameter(2);
        player.fx().reset();
        play(player, phrase(1.0f));
        // In mode 1 the reset ends the measurement before the phrase is heard, so the position
        // stays; in mode 2 measuring goes on and moves it.
        EXPECT_EQ(player.fx().getParameter(2) == position, mode == 1.0f);
        EXPECT_EQ(player.fx().getParameter(0), mode == 1.0f ? 0.0f : mode);
    }
}

TEST_F(AutoGain, followsItsLawAndMutesAtTheBottom) {
    const std::pair<Values, float> cases[] = {
        {{{2, 1.0f}}, 6},    {{{2, 0.85f}}, 0},           {{{2, 0.4f}}, -18}, {{{2, 0.1f}}, -48},
        {{{2, 0.0f}}, -200}, {{{3, 1.0f}, {2, 1.0f}}, 6},  // no width at the top
    };
    for (const auto& [values, db] : cases) {
        FxPlayer player = playerOf("Ulvo2.AutoGain", values);
        // The cases pin 6 dB over the top 0.15 of the position, 18 dB over the next 0.45 and 30 dB
        // over the next 0.3; at 0 the expected -200 stands for silence.
        EXPECT_NEAR(gainDbAtEnd(player, sine(997, -20, 0.3f)), db, 0.02f);
    }
}

TEST_F(Limiter, liftsTheThresholdToACeilingThatNoSamplePasses) {
    for (const float release : {0.0f, 0.02f, 1.0f}) {
        SCOPED_TRACE(release);
        FxPlayer player = playerOf("mastering.Dithering", {{0, 0.4f}, {1, 0.9f}, {2, release}});
        // A quiet sine is lifted by ceiling minus threshold. With the ceiling at -3 dB, as checked
        // below, 15 dB of lift put the threshold at -18 dB.
        EXPECT_NEAR(gainDbAtEnd(player, sine(997, -40, 0.2f)), 15.0f, 0.05f);
        Sound in = noise(0.5f);
        // Single samples of 20 times the level are the hardest case for a ceiling, as they give no
        // warning in the samples before them.
        for (std::size_t i = 0; i < in.size(); i += 997) in[i] *= 20.0f;
        const float highest = peakOf(play(player, in));
        EXPECT_LE(highest, dbToGain(-2.9999f));
        // The peak also has to come within 0.01 dB of the ceiling, so a limiter that simply turns
        // down too far fails.
        EXPECT_GT(highest, dbToGain(-3.01f));
    }
    FxPlayer player = playerOf("mastering.Dithering", {{0, 0.4f}, {1, 0.9f}});
    const float gainDb = gainDbAtEnd(player, sine(997, -6, 0.5f));
    EXPECT_NEAR(meter(player, 8), -6.0f, 0.05f);
    EXPECT_NEAR(meter(player, 9), gainDb - 6.0f, 0.05f);
    // The input of -6 dB is 12 dB above the threshold of -18 dB, so the gain is reduced by 12 dB.
    EXPECT_NEAR(meter(player, 10), -12.0f, 0.05f);
    EXPECT_NEAR(meter(player, 12), -12.0f, 0.1f);
    player.fx().setParameter(9, 1.0f);
    EXPECT_EQ(player.fx().getParameter(9), 0.0f);
}

TEST_F(Limiter, ditherHasTheDistributionOfItsType) {
    struct Case {
        float type, amplitude;
        double range, variance, inInnerHalf;
    };
    // Noise spread evenly over -1 to 1 has variance 1/3 and half its values within 0.5 of 0; a
    // triangular spread has 1/6 and three quarters. Doubling the range multiplies the variance by
    // 4 and leaves the share as it is.
    for (const Case& is : {Case{0.001f, 0, 1, 1.0 / 3, 0.5}, Case{0.002f, 0, 1, 1.0 / 6, 0.75},
                           Case{0.002f, 0.001f, 2, 4.0 / 6, 0.75}}) {
        const Sound out = dither(is.type, 0, is.amplitude);
        double power = 0.0, inner = 0.0;
        for (const double x : out) power += x * x, inner += std::abs(x) < is.range / 2;
        // Accepts peaks from 0.9799 to 1.0001 times the range: the noise has to come close to its
        // edge and may exceed it only by rounding.
        EXPECT_NEAR(peakOf(out), 0.99 * is.range, 0.0101 * is.range);
        EXPECT_NEAR(power / out.size() / is.variance, 1.0, 0.02);
        EXPECT_NEAR(inner / out.size(), is.inInnerHalf, 0.01);
    }
    // With type 0 there is no noise: silence comes out as a constant one step below 0.
    EXPECT_EQ(dither(0, 0), Sound(1 << 16, -1.0f));
}

TEST_F(Limiter, ditherHasTheSpectrumOfItsShape) {
    const std::pair<Sound, Sound> shapes[] = {
        {{1}, {1}},
        {{1, -0.95}, {1}},
        {{1, -1.1474, 0.5383, -0.352, 0.3475}, {1, 1.0587, 0.0676, -0.6054, -0.2738}},
        {{1, -2.033, 2.165, -1.959, 1.59, -0.6149}, {1}},
        {{1, -2.847, 4.685, -6.214, 7.184, -6.639, 5.032, -3.263, 1.632, -0.4191}, {1}},
    };
    // White noise of variance 1/6 under a window that is 2.004 bins wide.
    const double white = 4.0 * 2.004 / 256 / 6;
    for (int shape = 0; shape < 5; ++shape) {
        // Uses the triangular type, whose variance of 1/6 is the one in `white`.
        const Sound out = dither(0.002f, 0.001 * shape);
        for (const double hz : {1500.0, 6000.0, 10000.0, 16000.0, 20000.0}) {
            // The pair holds the coefficients above and below the fraction line of a filter. Read
            // as impulse responses, the ratio of their gains is the gain of the filter, and the
            // measured power relative to white noise has to match it in dB.
            const auto& [above, below] = shapes[shape];
            EXPECT_NEAR(10.0 * std::log10(meanPower(out, hz) / white),
                        decibels(gainAt(above, hz, 44100) / gainAt(below, hz, 44100)), 1.0)
                << "shape " << shape << " at " << hz;
        }
    }
}
