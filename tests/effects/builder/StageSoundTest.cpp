/*
 * Plays guitar, clicks and tones through one effect at a time and holds the result against a
 * reference: either a circuit calculated outside the effect or a figure in decibels. Several tests
 * measure through play(), which builds a new player for each call, so nothing carries over from
 * one measurement to the next. The sample rate is a global, g_sampleRate, so a test that changes
 * it does so before the player is built and puts 44100 back when it is done.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "dsp/response.h"
#include "dsp/sampleRate.h"
#include "effects/circuit/CircuitFx.h"
#include "effects/circuitReference.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "measure/tone.h"

namespace {

using Sound = std::vector<float>;
using Settings = std::vector<std::pair<int, float>>;

// The settings go in by the order of the list, and the player settles after the last of them,
// before any sound is played. One channel goes in, so the first one out is the answer.
Sound play(const char* key, const Settings& settings, const Sound& sound) {
    FxPlayer player(key);
    for (const auto& [param, value] : settings) player.fx().setParameter(param, value);
    player.settle();
    return player.play({sound}, 64)[0];
}

// The vector starts as zeros, so this is a single 1 followed by silence. Its spectrum is flat,
// which makes the spectrum of the response the gain itself. The 32768 samples last 1.02 s at 32000
// Hz but 0.34 s at 96000 Hz, and whatever rings on longer is cut off.
Sound click() {
    Sound sound(32768);
    sound[0] = 1.0f;
    return sound;
}

/// Between two samples a detector lets go a little, so that it hears less than there is.
constexpr float kDetectorDb = 0.5f;

/// A level that stands still tells the gain.
float gainDbOf(const char* key, const Settings& settings, float levelDb) {
    // Two seconds at 44100 Hz of one constant value. Reading the last sample leaves attack and
    // release behind, but it suits only an effect that lets a constant through.
    const Sound steady(88200, dbToGain(levelDb));
    return gainToDb(play(key, settings, steady).back() / steady.back());
}

}  // namespace

// Each stop of each control gets a player of its own, with the other controls left where they
// begin. Descriptions and recordings are gathered in the same order, because the answers come back
// by position and carry no names.
TEST(BuilderStages, soundAsDescribedWithEveryTubeAndClipper) {
    const Sound guitar = testGuitar(44100.0f);
    const Sound chord(guitar.begin() + 640000, guitar.begin() + 644096);
    std::string descriptions;
    std::vector<std::pair<std::string, Sound>> played;
    for (const char* key : {"olvex.preamp", "olvex.poweramp", "XD.PreDist", "olvex.bluespreamp"}) {
        for (int row = 0; row < FxPlayer(key).fx().getParameterCount(); ++row) {
            // The row is copied, since the player it came from is gone at the end of this
            // statement.
            const ParamRow control = FxPlayer(key).fx().parameterRows()[row];
            for (const float code : control.stops) {
                FxPlayer player(key);
                player.fx().setParameter(row, code);
                player.settle();
                auto& fx = dynamic_cast<CircuitFx&>(player.fx());
                descriptions += describe(fx, fx.design());
                played.emplace_back(key + std::string(control.label) + std::to_string(code),
                                    player.play({chord}, 64)[0]);
            }
        }
    }
    // All circuits go into one call, so the script is started once and not once per stop.
    const auto expected = calculate(descriptions, chord);
    ASSERT_EQ(expected.size(), played.size());
    for (std::size_t i = 0; i < played.size(); ++i) {
        // At -90 dB the energy of the error is a billionth of the energy expected.
        EXPECT_LT(differenceDb(played[i].second, expected[i]), -90.0) << played[i].first;
    }
}

TEST(BuilderEqualisers, liftEachBandWhereItStands) {
    struct Case {
        const char* key;
        Settings settings;
        double hz;
        double db;
    };
    // A bell has its gain at its frequency, a shelf half of it there and all of it beyond, a cut of
    // Q 0.707 is 3 dB down at its own.
    for (const float rate : {32000.0f, 44100.0f, 96000.0f}) {
        g_sampleRate = rate;
        for (const auto& [key, settings, hz, db] : {
                 // The first two cases differ only in control 9: at 1 the bell gives its 9 dB, at
                 // 0.999 it gives nothing. In the fifth, 12000 Hz lies well beyond a shelf of 8 dB
                 // at 1000 Hz, which leaves 3 of the 11 dB to control 1.
                 Case{"olvex.eq", {{6, 9}, {7, 700}, {8, 2}, {9, 1}}, 700, 9},
                 Case{"olvex.eq", {{6, 9}, {7, 700}, {8, 2}, {9, 0.999f}}, 700, 0},
                 Case{"olvex.eq", {{2, -6}, {3, 300}, {4, 4}, {5, 1}}, 300, -3},
                 Case{"olvex.eq", {{2, -6}, {3, 300}, {4, 4}, {5, 1}}, 20, -6},
                 Case{"olvex.eq", {{30, 8}, {31, 1000}, {32, 4}, {33, 1}, {1, 0.6f}}, 12000, 11},
                 Case{"olvex.eq", {{6, 12}, {7, 700}, {9, 1}, {0, 0}}, 700, 0},
                 Case{"olvex.eq5", {{14, -7}, {15, 2500}, {16, 1}, {17, 1}}, 2500, -7},
                 Case{"olvex.eq5", {{1, 1}}, 1000, 6},
                 Case{"XD.GEQ", {{3, 80}, {4, 0.7071f}, {5, 1}}, 80, -3.01},
                 Case{"XD.GEQ", {{31, 5000}, {32, 0.7071f}, {33, 1}}, 5000, -3.01},
                 Case{"XD.GEQ", {{18, 10}, {21, 1}}, 1000, 10},
                 Case{"olvex.peaveyeq", {{4, 1}, {5, 0.5f}}, 1600, 15},
                 Case{"olvex.tonestack", {{0, 0.009f}, {3, 1}}, 1400, 12},
                 Case{"olvex.tonestack", {{0, 0.02f}, {2, 1}, {3, 0}}, 2996.6, -12},
             }) {
            SCOPED_TRACE(testing::Message() << key << ", " << hz << " Hz at " << rate);
            EXPECT_NEAR(decibels(gainAt(play(key, settings, click()), hz, rate)), db, 0.05);
        }
    }
    g_sampleRate = 44100.0f;
}

TEST(olvexTransformer, givesWayAboveItsThreshold) {
    // Solid state: -12.5 dB, 2.782 to 1.
    const float rest = gainDbOf("olvex.transformer", {}, -60.0f);
    for (const float over : {-2.0f, 4.0f, 9.0f}) {
        // Above the threshold the output rises by 1 / 2.782 dB per dB. For 4 dB over, that is 4 *
        // (0.359 - 1) = -2.56 dB, and below the threshold it is 0.
        const float expected = std::max(over, 0.0f) * (1.0f / 2.782f - 1.0f);
        EXPECT_NEAR(gainDbOf("olvex.transformer", {}, over - 12.5f) - rest, expected, kDetectorDb)
            << over;
    }
    // A tube bends within half as many decibels as its threshold is low: 0.5 (1 - 1 / R) d^2 / W,
    // where d counts from the lower end.
    const Settings tube = {{0, 0.0f}};
    // The bend reaches half its width to either side of the threshold, so it begins at -12.5 -
    // 3.125 = -15.625 dB. The level of -11.5 dB lies 4.125 dB into it, and the reduction comes to
    // about -0.87 dB.
    const float width = 6.25f, into = 0.5f * width + 1.0f;
    const float soft = 0.5f * (1.0f / 2.782f - 1.0f) * into * into / width;
    EXPECT_NEAR(gainDbOf("olvex.transformer", tube, -11.5f) - rest, soft, kDetectorDb);
}

TEST(fxOlvexPedalPower, givesWaySoonerWithFewerVolts) {
    struct Case {
        float code;
        float thresholdDb;  // at half the sag
        float makeUpDb;
    };
    for (const auto& [code, thresholdDb, makeUpDb] :
         {Case{0.0f, -37.5f, 15.0f}, Case{0.001f, -27.5f, 10.0f}, Case{0.003f, -7.5f, 0.0f}}) {
        const Settings fourToOne = {{0, code}, {3, 0.7f}};
        EXPECT_NEAR(gainDbOf("XD.Power", fourToOne, thresholdDb - 3.0f), makeUpDb, 0.1f);
        // At 4:1, 6 dB over the threshold lose 6 * (1 - 1 / 4) = 4.5 dB. With code 0.001 the level
        // is -21.5 dB and the gain 10 - 4.5 = 5.5 dB.
        EXPECT_NEAR(gainDbOf("XD.Power", fourToOne, thresholdDb + 6.0f), makeUpDb - 4.5f,
                    kDetectorDb);
    }
}

TEST(olvexPoweramp, losesItsEvenHarmonicsInPairs) {
    const Sound tone = sineTone(441.0f, 2.0f, 44100.0f, 0.2f);
    const auto secondDb = [&](float topology) {
        const Sound sound = play("olvex.poweramp", {{0, topology}, {10, 0.8f}, {3, 0.0f}}, tone);
        // The first second is dropped so that the start of the tone does not count. The second
        // that remains holds whole cycles of both 441 and 882 Hz.
        const Sound end(sound.begin() + 44100, sound.end());
        return gainToDb(toneLevel(end, 882, 44100) / toneLevel(end, 441, 44100));
    };
    EXPECT_GT(secondDb(0.0f), secondDb(0.6f) + 6.0f);  // the driver keeps some of its own
}

TEST(olvexPreamp, changesItsNumberOfTubesWithoutABurst) {
    const Sound tone = sineTone(110.0f, 0.25f, 44100.0f, 0.1f);
    // Plays on with the same player and without settling, so a change of tubes falls inside the
    // next quarter second that is measured.
    const auto peak = [&](FxPlayer& player) { return peakOf(player.play({tone}, 64)[0]); };
    constexpr int kPoint = 8, kGain = 13, kTubes = 14, kLowCut = 16;
    for (const float point : {0.0f, 0.5f, 1.0f}) {
        for (const float lowCut : {0.0f, 1.0f}) {
            FxPlayer player("olvex.preamp");
            player.fx().setParameter(kPoint, point);
            player.fx().setParameter(kGain, 1.0f);
            player.fx().setParameter(kLowCut, lowCut);
            player.settle();
            float before = peak(player);
            for (const float tubes : {1.0f, 0.0f, 0.5f, 0.0f}) {
                player.fx().setParameter(kTubes, tubes);
                player.fx().setParameter(kPoint, point);  // another turn must not hasten it
                const float changing = peak(player);
                const float after = peak(player);
                // The number of tubes changes the loudness by itself, so the limit follows the
                // louder of the two steady peaks.
                EXPECT_LT(changing, 2.5f * std::max(before, after))
                    << "to " << tubes << ", bias " << point << ", low cut " << lowCut;
                before = after;
            }
        }
    }
}
