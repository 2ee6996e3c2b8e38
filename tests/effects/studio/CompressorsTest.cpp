/*
 * Compares studio compressors with models that the tests compute themselves. Curve gives the
 * steady gain reduction for a level, Detector follows a level over time, and FxPlayer runs the
 * effect. Player and detector keep their state from one sound to the next, so where both are used
 * they are created outside the loop over levels and fed the same sounds in the same order. Further
 * tests cover release stages, blending, look-ahead, meters, band switches and a whole preamp
 * chain.
 */
#include "studio.h"

using namespace studio;

namespace {

using StudioCompressors = studio::Test;

struct Curve {
    const char* key;
    Values values;
    double thresholdDb, ratio, attackSeconds, releaseSeconds;
    double kneeDb = 0.0;
    double inputDb = 0.0;
    float hz = 997.0f;

    double reductionDb(double levelDb) const {
        // The slope is 0 or negative: at 4:1 it is -0.75, so 8 dB over the threshold give -6 dB.
        const double over = levelDb - thresholdDb, slope = 1.0 / ratio - 1.0;
        if (over >= kneeDb / 2) return slope * over;
        // The parabola meets the straight line at the upper end of the knee. With 5.086:1 and a
        // knee of 10 dB, a level right at the threshold gets -0.803 * 5² / 20 = -1.0 dB. Without a
        // knee this line yields 0 and never divides.
        return over > -kneeDb / 2 ? slope * std::pow(over + kneeDb / 2, 2) / (2 * kneeDb) : 0.0;
    }
};

// Each band of the multiband compressors hears a tone that the others get next to nothing of.
// clang-format off
const Curve kCurves[] = {
    {"Ulvo2.Compressor", {{0, 1}, {3, 0.5f}},                   -21.85, 4,  0.00124, 0.25},
    {"Ulvo2.KeeleyComp", {{3, 0.75f}},                          -24.28, 5,  0.00124, 0.25, 0, 6},
    {"Ulvo2.CompRack",   {},                                    -12,    4,  0.0401,  0.575},
    {"Ulvo2.CompRack",   {{0, 0.005f}, {1, 1}, {2, 0}, {3, 0.5f}, {4, 0.6f}}, -30, 50, 0.0002, 1.1, 0, 3},
    {"Ulvo2.LA2A",       {},                                    -20,    2,  0.01,    0.06},
    {"Ulvo2.LA2A",       {{2, 0.75f}, {0, 1}},                  -30,    97.5, 0.01,  0.06},
    {"Ulvo2.AdvComp",    {},                                    -20,    5.086, 0.00031, 0.361, 10},
    {"Ulvo2.AdvComp",    {{0, 0.4f}, {1, 0.83f}, {2, 1}, {3, 1}, {7, 1}}, -30, 19.98, 0.03, 0.361, 30, -4},
    {"Ulvo2.AdvComp",    {{7, 0}, {8, 1}},                      -20,    5.086, 0.00031, 0.361},
    {"Ulvo2.ThreeBandComp", {{0, 1}, {1, 0.5f}, {2, 0}, {4, 1}, {5, 1}, {11, 0}, {16, 0}}, -20, 3.162, 0.0005, 1.01, 10, 0, 60},
    {"Ulvo2.ThreeBandComp", {{6, 1}, {7, 0.5f}, {8, 0}, {10, 1}, {5, 0}, {11, 1}, {4, 0}, {16, 0}}, -20, 3.162, 0.0005, 0.812, 10, 0, 600},
    {"Ulvo2.ThreeBandComp", {{16, 1}, {11, 0}, {4, 0}, {10, 0}}, -20, 3.162, 0.0005, 1.01, 10, 0, 14001},
    {"mastering.multiComp", {{27, 0}, {28, 0.5f}, {29, 0.1f}, {30, 1}}, -30, 10, 0.0005, 0.218},
    {"mastering.multiComp", {{5, 15000}, {1, 0.6f}, {3, 0.5f}, {8, 1}}, -24, 3.162, 0.00249, 0.0596},
};
// clang-format on

/// The gain at each sample while the level jumps: a square wave has no ripple in a detector.
Sound gainsDb(FxPlayer& player, float db, float seconds) {
    Sound in(frames(seconds));
    // Flips its sign every 50 frames while its magnitude stays, and is never 0, so the division
    // below gives the gain at each sample. This needs an effect that doesn't delay the sound.
    for (std::size_t i = 0; i < in.size(); ++i) in[i] = (i / 50 % 2 ? -1 : 1) * dbToGain(db);
    Sound out = play(player, in);
    for (std::size_t i = 0; i < in.size(); ++i) out[i] = gainToDb(std::abs(out[i] / in[i]));
    return out;
}

}  // namespace

TEST_F(StudioCompressors, steadySinesLieOnTheirCurves) {
    // By reference, as the row number in the message is the distance of this address from kCurves.
    for (const Curve& curve : kCurves) {
        FxPlayer player = playerOf(curve.key, curve.values);
        Detector detector(curve.attackSeconds, curve.releaseSeconds);
        // -70 dB stays under the thresholds in the table, so this is the fixed gain, which is
        // subtracted below.
        const float plainDb = gainDbAtEnd(player, sine(curve.hz, -70.0f, 0.3f));
        for (float db = -48.0f; db <= 0.0f; db += 3.0f) {
            const Sound in = sine(curve.hz, db, 0.3f);
            double level = 0.0;  // at the peaks: a slow attack stays below them
            for (const float sample : in) {
                detector.step(sample * gainOf(curve.inputDb));
                // Keeps the last level seen within 1 % of a crest, since between crests the
                // detector has already let go a little.
                if (sample > 0.99f * dbToGain(db)) level = detector.level;
            }
            EXPECT_NEAR(gainDbAtEnd(player, in) - plainDb, curve.reductionDb(decibels(level)), 0.2)
                << curve.key << ", row " << &curve - kCurves << ", at " << db << " dB";
        }
    }
}

TEST_F(StudioCompressors, aThresholdAboveFullScaleHasAKneeToo) {
    FxPlayer player = playerOf("Ulvo2.ThreeBandComp", {{0, 0}, {1, 1}, {2, 0}});
    const Curve curve = {"", {}, 6, 10, 0, 0, 3};
    // Runs from below the knee, which spans 4.5 to 7.5 dB, to above it. At 6 dB the curve gives
    // -0.9 * 1.5² / 6 = -0.34 dB.
    for (float db = 4.0f; db < 8.5f; db += 0.25f) {
        play(player, Sound(frames(0.3), dbToGain(db)));
        EXPECT_NEAR(meter(player, 0), curve.reductionDb(db), 0.03) << db;
    }
}

TEST_F(StudioCompressors, attackAndReleaseTakeTheirTimeAtAnyRate) {
    struct Case {
        const char* key;
        Values values;
        int meter;
        double attackSeconds, releaseSeconds, ratio;
    };
    const Case cases[] = {
        {"Ulvo2.AdvComp",
         {{1, 0.66f}, {2, 0.2f}, {3, 0.75f}, {4, 1}, {7, 0}},
         1,
         0.0155,
         1.1,
         2.698},
        {"Ulvo2.ThreeBandComp",
         {{0, 1}, {1, 0.3f}, {2, 0.2f}, {3, 0.5f}, {5, 1}},
         0,
         0.0204,
         1.01,
         1.995},
        {"Ulvo2.CompRack", {{1, 0.75f}, {2, 0}}, 1, 0.02015, 1.1, 4},
    };
    for (const auto& [key, values, id, attackSeconds, releaseSeconds, ratio] : cases) {
        SCOPED_TRACE(key);
        g_sampleRate = 44100.0f;
        FxPlayer player = playerOf(key, values);
        // Moves the finished effect to another rate: times still worked out for 44100 Hz would
        // last 1.38 times as long at 32000 Hz.
        player.fx().setSampleRate(32000.0f);
        player.fx().applySampleRate();
        const bool blocksDc = key == std::string_view("Ulvo2.AdvComp");
        Detector detector(attackSeconds, releaseSeconds);
        // Plays on from the current state, in the effect and the model alike, so the calls below
        // must keep their order.
        const auto levelsAfter = [&](float amplitude, double seconds) {
            const Sound in = blocksDc ? sine(997, gainToDb(amplitude), seconds)
                                      : Sound(frames(seconds), amplitude);
            play(player, in);
            for (const float sample : in) detector.step(sample);
            for (int read = 0; read < 20; ++read) meter(player, id);  // a needle takes its time
            // Dividing by the slope turns a reduction back into a level over the threshold: -9 dB
            // at 4:1 mean 12 dB. The threshold itself drops out when two results are subtracted.
            return std::pair{meter(player, id) / (1.0 / ratio - 1.0), decibels(detector.level)};
        };
        const auto rising = levelsAfter(1.0f, attackSeconds), held = levelsAfter(1.0f, 0.5);
        const auto falling = levelsAfter(0.0f, releaseSeconds / 2);
        // 5 % of either time make 0.22 dB or more.
        EXPECT_NEAR(rising.first - held.first, rising.second - held.second, 0.2);
        // Half a release time leaves e^(-1/2) of the amplitude, which is -4.343 dB.
        EXPECT_NEAR(falling.first - held.first, -4.343, 0.2);
    }
}

TEST_F(StudioCompressors, theLevellerLetsGoInTwoStages) {
    FxPlayer player = playerOf("Ulvo2.LA2A", {{2, 1.0f}});  // 3:1 from -40 dB
    const float held = gainsDb(player, 0.0f, 0.5f).back();
    const Sound after = gainsDb(player, -80.0f, 2.6f);
    // 0.0416 s is 0.06 s * ln 2, in which the level halves. At 3:1, two thirds of those 6.02 dB
    // come back as gain, 4.01 dB.
    EXPECT_NEAR(after[frames(0.0416)] - held, 6.02f * 2 / 3, 0.05f);
    // From there on the fall is slower: 2.5 s for a factor of e, or 8.686 dB, which makes 9.8 dB
    // of gain in all.
    EXPECT_NEAR(after[frames(2.5416)] - held, (6.02f + 8.686f) * 2 / 3, 0.1f);
}

TEST_F(StudioCompressors, blendLetsTheDrySoundThrough) {
    FxPlayer player = playerOf("Ulvo2.Compressor", {{0, 0.0f}, {2, 0.5f}, {3, 1.0f}, {4, 0.0f}});
    // noise() has to give the same samples in both calls, as one is the reference and the other
    // the input.
    EXPECT_LT(differenceDb(noise(0.2f), play(player, noise(0.2f))), -120.0);
}

TEST_F(StudioCompressors, lookAheadDelaysTheWetAndTheDrySoundAlike) {
    const Sound in = sine(997, -50, 0.1f);
    FxPlayer direct = playerOf("Ulvo2.AdvComp", {{5, 0.5f}});
    const Sound expected = play(direct, in);
    for (const float mix : {0.0f, 1.0f}) {
        FxPlayer ahead = playerOf("Ulvo2.AdvComp", {{5, 0.5f}, {6, mix}, {8, 1}});
        const Sound heard = play(ahead, in);
        // The look-ahead shows as a delay of 43 frames. If the dry sound weren't delayed along
        // with the wet one, a mix of both would cancel at some frequencies.
        EXPECT_LT(differenceDb(std::span(expected).first(4000), std::span(heard).subspan(43)),
                  -100.0);
    }
    FxPlayer dry = playerOf("Ulvo2.AdvComp", {{6, 0}});
    EXPECT_EQ(play(dry, in), in);
}

TEST_F(StudioCompressors, theRmsDetectorHearsPowerAndForgetsLoudNotes) {
    FxPlayer player =
        playerOf("Ulvo2.AdvComp", {{1, 1}, {2, 1}, {4, 0}, {5, 0.5f}, {7, 0}, {9, 1}});
    // The power of a sine is 3.01 dB under its peak, so -10 dB count as -13.01 dB. That is 26.99
    // dB over the threshold of -40 dB, of which 19.98:1 takes off 25.6 dB.
    EXPECT_NEAR(gainDbAtEnd(player, sine(1000, -10, 0.3f)), (40 - 13.01) * (1 / 19.98 - 1), 0.1);
    for (int note = 0; note < 20; ++note) {
        play(player, sine(82.0f + 31.0f * note, 60, 0.213f));
        ASSERT_TRUE(std::isfinite(play(player, Sound(frames(0.1))).back()));
    }
    // With a power of -41.01 dB the tone lies 1 dB under the threshold, so power left over from
    // the notes at +60 dB would show as reduction.
    EXPECT_NEAR(gainDbAtEnd(player, sine(1000, -38, 1.5f)), 0.0, 0.02);
}

TEST_F(StudioCompressors, metersAgreeWithTheSound) {
    const Sound in = sine(997, -6, 1.0f);
    for (const char* key : {"Ulvo2.AdvComp", "Ulvo2.CompRack", "Ulvo2.LA2A"}) {
        SCOPED_TRACE(key);
        FxPlayer player = playerOf(key);
        const float plainDb = gainDbAtEnd(player, sine(997, -70, 0.2f));
        const float gainDb = gainDbAtEnd(player, in);
        for (int read = 0; read < 20; ++read) meter(player, 1);
        EXPECT_NEAR(meter(player, 1), gainDb - plainDb, 0.1f);
        const bool isLeveller = key == std::string_view("Ulvo2.LA2A");
        EXPECT_NEAR(meter(player, 2), gainDb - 6.0f - (isLeveller ? 4.0f : 0.0f), 0.1f);
        EXPECT_NEAR(meter(player, 0), isLeveller ? -20.0f : -6.0f, 0.1f);
        float reading;
        EXPECT_FALSE(player.fx().getRealtimeData(3, &reading, sizeof reading));
        EXPECT_FALSE(player.fx().getRealtimeData(0, nullptr, sizeof reading));
    }

    FxPlayer bands = playerOf("mastering.multiComp", {{4, 1}, {28, 0.5f}, {30, 0.5f}, {31, 0.75f}});
    const float gainDb = gainDbAtEnd(bands, in);
    std::array<float, 4> gains;
    // Has to end the test on failure, as the gains would then be read unset.
    ASSERT_TRUE(bands.fx().getRealtimeData(15, gains.data(), sizeof gains));
    EXPECT_NEAR(gains[0], 12.0f, 0.01f);
    EXPECT_NEAR(gains[3], gainDb, 0.1f);
    EXPECT_FALSE(bands.fx().getRealtimeData(14, gains.data(), sizeof gains));
}

TEST_F(StudioCompressors, theSelectorChoosesTheMeter) {
    FxPlayer player = playerOf("Ulvo2.CompRack");
    for (int id = 0; id < 3; ++id) {
        player.fx().setParameter(6, 0.1f * id);
        ASSERT_EQ(player.fx().meterRows().size(), 1u);
        EXPECT_EQ(player.fx().meterRows()[0].dataId, id);
    }
}

TEST_F(StudioCompressors, bandsAreMutedAndSoloed) {
    FxPlayer player = playerOf("mastering.multiComp", {{5, 120}, {14, 1000}, {23, 5000}});
    IFxCommon& fx = player.fx();
    const auto expectGain = [&](auto expected) {
        for (const float hz : {60.0f, 401.0f, 2003.0f, 9001.0f}) {
            const auto below = [hz](double corner) {
                // The expectations subtract low-pass responses before the magnitude is taken: a
                // band is what one low-pass lets through and the next lower one doesn't.
                return cookbook::lowPass(corner, 0.7).at(hz);
            };
            EXPECT_NEAR(gainDbAtEnd(player, sine(hz, -30, 0.2f)),
                        decibels(std::abs(expected(below))), 0.15)
                << hz;
        }
    };
    fx.setParameter(7, 1.0f);
    fx.setParameter(16, 1.0f);
    // Parameters 7 and 16 mute the two lower bands, which leaves what lies above 1000 Hz.
    expectGain([](auto below) { return 1.0 - below(1000); });
    fx.setParameter(17, 1.0f);
    fx.setParameter(26, 1.0f);
    // Mute and solo of a band exclude each other: setting 17 has cleared 16, and setting 25 below
    // clears 26.
    EXPECT_EQ(fx.getParameter(16), 0.0f);
    expectGain([](auto below) { return below(5000) - below(120); });
    fx.setParameter(25, 1.0f);
    EXPECT_EQ(fx.getParameter(26), 0.0f);
    expectGain([](auto below) { return below(1000) - below(120); });
}

TEST_F(StudioCompressors, theAcousticPreampIsItsChainOfStages) {
    using namespace cookbook;
    const std::pair<float, Biquad> lowCuts[] = {
        {0.0f, highPass(200, 0.7)}, {0.5f, highPass(200, 2)}, {1.0f, highPass(20, 0.7)}};
    for (const auto& [switched, lowCut] : lowCuts) {
        SCOPED_TRACE(switched);
        FxPlayer player = playerOf("Ulvo2.AcousticPreamp", {{0, 0.7f},
                                                            {1, 0.3f},
                                                            {2, 0.9f},
                                                            {3, switched == 1},
                                                            {4, switched > 0},
                                                            {5, 0.75f},
                                                            {6, 0.9f},
                                                            {7, 1.0f - switched},
                                                            {8, 0.5f},
                                                            {9, switched}});
        const Biquad dc = {1, -1, 0, 1, -0.997, 0};
        const Biquad before[] = {highShelf(3, 1500, 0.5), dc};
        const Biquad behind[] = {dc, lowCut, lowShelf(4.8, 100), bell(-4.8, 400, 0.7),
                                 highShelf(9.6, 2000)};
        // One state for each of the 2 + 5 filters. They live outside the loop over levels, since
        // the effect also carries its filters on from sound to sound.
        std::array<double, 2> states[7] = {};
        const auto tube = [](double x) {
            const double t = std::clamp(1.4125375 * x + 0.2, -0.60028, 1.0);
            return (0.49206388 - 2.206259 * t) / (1 - 0.6478665 * t + 1.3620616 * t * t);
        };
        // The three settings give 5:1 from -25 dB, 3:1 from -9.5 dB and 1:1, which takes nothing
        // off.
        const Curve curve = {"", {}, 31.0 * switched - 25, 5.0 - 4 * switched, 0, 0};
        Detector detector(0.1, 0.5);
        for (float db = -48.0f; db <= 0.0f; db += 12.0f) {
            const Sound in = sine(220, db, 0.3f);
            Sound expected;
            for (double x : in) {
                x *= (switched == 1 ? 0.1 : 1.0) * (switched > 0 ? -1 : 1) * taper(0.9);
                auto* state = states;
                for (const Biquad& filter : before) x = filter.step(x, *state++);
                // tube(0) is about 0.055; subtracting it keeps silence at 0.
                x = tube(x) - tube(0);
                for (const Biquad& filter : behind) x = filter.step(x, *state++);
                expected.push_back(x * gainOf(6 + curve.reductionDb(decibels(detector.step(x)))));
            }
            EXPECT_LT(differenceDb(expected, play(player, in)), -50.0) << db;
        }
        const float outDb = gainDbAtEnd(player, sine(220, -10, 2.0f)) - 10.0f;
        // The expected level is held to -20 to 3 dB, the span in which the meter is compared.
        EXPECT_NEAR(meter(player, 0), std::clamp(outDb, -20.0f, 3.0f), 0.2f);
    }
}
