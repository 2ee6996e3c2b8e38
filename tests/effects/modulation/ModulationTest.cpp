// The engines of the modulation effects against what physics says of them.

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <numeric>

#include "dsp/math/gain.h"
#include "effects/EffectTest.h"
#include "effects/modulation/WaveTable.h"
#include "measure/tone.h"

namespace {

using Channels = FxPlayer::Channels;
constexpr double kPi = std::numbers::pi;

double rms(std::span<const float> sound) {
    double sum = 0.0;
    for (const double sample : sound) sum += sample * sample;
    return std::sqrt(sum / static_cast<double>(sound.size()));
}

/// How many dB louder or softer a sine comes out, on the left.
float gainDb(std::string_view key, const Values& values, float hz) {
    const auto in = sineTone(hz, 1.0f, g_sampleRate);
    const Channels out = playerOf(key, values).play({in}, 64);
    return gainToDb(toneLevel(out[0], hz, g_sampleRate) / toneLevel(in, hz, g_sampleRate));
}

/// Hz, by what a rate knob's law says: 0.1 to 10 Hz, fine at the low end.
double rateHz(double x) {
    // The coefficients add up to 0.9988, so a knob at 1 gives 9.99 Hz. At 0.6 the taper is 0.393
    // and the rate 3.99 Hz, which the vibrato and tremolo tests rely on.
    const double taper =
        0.37623838 * x + 0.31467932 * x * x + 0.16335705 * x * x * x + 0.1445363 * x * x * x * x;
    return 0.1 + 9.9 * taper;
}

TEST(WaveTable, sineAndTriangleKeepInStep) {
    // A chorus whose wave is changed while it plays must not jump to another delay.
    for (double turns = 0.0; turns < 1.0; turns += 0.01) {
        // A sine and a triangle between -1 and 1 that share their zeros and crests differ by at
        // most 0.21, so a limit of 0.22 leaves hardly any room for a shift in phase.
        const float sine = WaveTable::of(Lfo::Sine).at(turns);
        EXPECT_NEAR(WaveTable::of(Lfo::Triangle).at(turns), sine, 0.22f) << turns;
    }
}

TEST(Vibrato, bendsThePitchByItsRateAndDepth) {
    const auto out = playerOf("Vibrato01", {{0, 0.6f}, {1, 0.8f}})
                         .play({sineTone(2000.0f, 2.0f, 44100.0f)}, 64)[0];
    // The time between two upward crossings of zero is one period.
    double shortest = 1.0, longest = 0.0, before = -1.0;
    for (std::size_t i = 1; i < out.size(); ++i) {
        if (out[i - 1] >= 0.0f || out[i] < 0.0f) continue;
        // Linear interpolation: from -0.1 to 0.3 the crossing lies 0.75 before sample i. Whole
        // samples are too coarse, since a period is 22.05 samples and the bend changes it by only
        // about 0.66.
        const double crossing = static_cast<double>(i) - out[i] / (out[i] - out[i - 1]);
        if (before > 0.0) {
            shortest = std::min(shortest, (crossing - before) / 44100.0);
            longest = std::max(longest, (crossing - before) / 44100.0);
        }
        before = crossing;
    }
    // A delay that swings as a sine by D seconds at r Hz changes by at most 2 pi r D seconds per
    // second, and the pitch bends by that share. With D = 0.8 * 1.5 ms and r = 3.99 Hz the bend is
    // 0.030, so 2000 Hz moves between 1940 and 2060 Hz.
    const double bend = 2.0 * kPi * rateHz(0.6) * 0.8 * 0.0015;
    EXPECT_NEAR(1.0 / (2000.0 * shortest), 1.0 + bend, 0.03 * bend);
    EXPECT_NEAR(1.0 / (2000.0 * longest), 1.0 - bend, 0.03 * bend);
}

TEST(Flanger, cancelsAtOddMultiplesOfHalfTheInverseDelay) {
    const Values still = {{1, 0.0f}, {2, 0.0f}, {3, 0.4f}};  // no depth, no feedback
    // 12 to the power of 0.4 is 2.70, so the delay is 2.70 ms: notches at 185, 555 and 925 Hz, the
    // first peak at 370 Hz.
    const double seconds = 0.001 * std::pow(12.0, 0.4);
    for (const int multiple : {1, 3, 5}) {
        const auto notchHz = static_cast<float>(0.5 * multiple / seconds);
        EXPECT_LT(gainDb("VANTLE.FlangerPro", still, notchHz), -25.0f) << notchHz;
        const auto peakHz = static_cast<float>(multiple / seconds);
        // 3 dB fits two paths with a gain of 0.707 each, which add up to 1.41 in step and to
        // nothing when opposed.
        EXPECT_NEAR(gainDb("VANTLE.FlangerPro", still, peakHz), 3.0f, 0.5f) << peakHz;
    }
}

TEST(Phaser, cancelsWhereTheStagesTurnThePhaseByHalf) {
    // Each first-order all-pass turns by 2 atan(f / middle); the frequencies are those of the
    // bilinear transform.
    const auto bent = [](double hz) { return std::tan(kPi * hz / 44100.0); };
    for (const int stages : {4, 8, 12}) {
        // The choice of stages is numbered in thousandths: 4, 8 and 12 stages are 0.001, 0.003 and
        // 0.005.
        const Values still = {
            {1, 0.0f}, {2, 0.0f}, {3, 0.001f * static_cast<float>(stages / 2 - 1)}};
        for (int notch = 0; notch < stages / 2; ++notch) {
            // All stages together must turn by an odd multiple of pi, so half the turn of a single
            // one is this angle. Four stages give the ratios 0.414 and 2.414, hence notches near
            // 332 and 1921 Hz.
            const double ratio = std::tan(kPi * (2 * notch + 1) / (2.0 * stages));
            const double hz = std::atan(bent(800.0) * ratio) * 44100.0 / kPi;
            EXPECT_LT(gainDb("Ulvo2.PhaserPro", still, static_cast<float>(hz)), -35.0f)
                << stages << " stages, " << hz << " Hz";
        }
    }
}

TEST(Tremolo, addsSidebandsAtItsRate) {
    const float depth = 0.6f;
    const auto out = playerOf("Tremolo", {{0, depth}, {1, 0.6f}})
                         .play({sineTone(1000.0f, 8.0f, 44100.0f)}, 64)[0];
    EXPECT_NEAR(rms(out), 0.5 / std::numbers::sqrt2, 0.002);  // as loud as without
    // 1 - depth / 2 is the mean gain, depth / 2 the swing.
    const float carrier = toneLevel(out, 1000.0, 44100.0);
    // A depth of 0.6 makes a mean gain of 0.7 and a swing of 0.3, so the index is 0.43, and each
    // of the two sidebands takes half of it, 0.214 of the carrier.
    const float index = 0.5f * depth / (1.0f - 0.5f * depth);
    for (const double side : {-1.0, 1.0}) {
        const float level = toneLevel(out, 1000.0 + side * rateHz(0.6), 44100.0);
        EXPECT_NEAR(level / carrier, 0.5f * index, 0.01f);
    }
    // Only a gain that moves as a pure sine has no second pair of sidebands at twice the rate.
    EXPECT_LT(gainToDb(toneLevel(out, 1000.0 + 2.0 * rateHz(0.6), 44100.0) / carrier), -60.0f);
}

TEST(Tremolo, followsTheTempo) {
    FxPlayer fx = playerOf("OlvexMod2.Tremolo", {{1, 0.54f}, {3, 1.0f}});
    EXPECT_EQ(fx.fx().getParameterText(1), L"1/4");
    fx.fx().setTempo(150.0f);  // 2.5 quarters a second
    const auto out = fx.play({sineTone(1000.0f, 8.0f, 44100.0f)}, 64)[0];
    // At 120 BPM the sideband would lie at 1002 Hz. Eight seconds of sound are long enough to tell
    // half a hertz apart.
    EXPECT_GT(toneLevel(out, 1002.5, 44100.0), 0.05f);
}

TEST(RingModulator, leavesNeitherTheToneNorTheCarrier) {
    const auto out = playerOf("Ulvo2.MoogRingModulator", {{0, 0.5f}, {2, 0.0f}, {3, 1.0f}})
                         .play({sineTone(1000.0f, 4.0f, 44100.0f)}, 64)[0];
    // This is 178.9 Hz, so the products lie at 1178.9 and 821.1 Hz. Two tones of 0.354 together
    // carry the power of one of 0.5.
    const double carrier = 8.0 * std::pow(500.0, 0.5);
    const float sum = toneLevel(out, 1000.0 + carrier, 44100.0);
    EXPECT_NEAR(sum, 0.5f / std::numbers::sqrt2_v<float>, 0.01f);
    EXPECT_NEAR(toneLevel(out, 1000.0 - carrier, 44100.0), sum, 0.001f);
    for (const double hz : {1000.0, carrier, 2.0 * carrier, 1000.0 + 2.0 * carrier}) {
        EXPECT_LT(gainToDb(toneLevel(out, hz, 44100.0) / sum), -80.0f) << hz;
    }
}

TEST(Panner, keepsThePowerOfBothSides) {
    const Channels out = playerOf("OlvexMod2.Pan", {{0, 0.5f}, {1, 1.0f}})
                             .play({std::vector<float>(44100, 0.5f)}, 64);
    float loudest = 0.0f;
    for (std::size_t i = 0; i < out[0].size(); ++i) {
        // A constant input shows the gains in every sample. The sum is the power of 0.5 on both
        // sides; all of it on one side makes 0.707 there.
        EXPECT_NEAR(out[0][i] * out[0][i] + out[1][i] * out[1][i], 0.5f, 0.002f);
        loudest = std::max(loudest, out[0][i]);
    }
    EXPECT_GT(loudest, 0.7f);  // all on one side
}

/// Seconds between the moments when a slowly swelling sound passes its mean loudness.
std::vector<double> periods(const std::vector<float>& sound) {
    // 10 ms at 44100 Hz, hence the 0.01 below and periods in steps of 10 ms.
    constexpr std::size_t kWindow = 441;
    std::vector<double> loudness;
    for (std::size_t at = 0; at + kWindow <= sound.size(); at += kWindow) {
        loudness.push_back(rms(std::span(sound).subspan(at, kWindow)));
    }
    const double mean =
        std::accumulate(loudness.begin(), loudness.end(), 0.0) / std::ssize(loudness);
    std::vector<double> result;
    std::size_t before = 0;
    for (std::size_t i = 1; i < loudness.size(); ++i) {
        if (loudness[i - 1] >= mean || loudness[i] < mean) continue;
        // Zero means no crossing yet, as the earliest possible one is at window 1.
        if (before) result.push_back(0.01 * static_cast<double>(i - before));
        before = i;
    }
    return result;
}

TEST(RotarySpeaker, takesItsTimeToANewSpeed) {
    // This one player goes through all the listening below and keeps its rotor speed from call to
    // call, so the order of the steps counts.
    FxPlayer fx = playerOf("Leslie01", {{2, 0.0f}});  // the horn alone
    const auto listen = [&](float seconds) {
        return periods(fx.play({sineTone(3000.0f, seconds, 44100.0f)}, 64)[0]);
    };
    for (const double period : listen(10.0f)) EXPECT_NEAR(period, 1.0 / 0.8, 0.03);
    fx.fx().setParameter(0, 1.0f);
    // While the rotor still gains speed, its first period must exceed 0.179 s; at full speed it is
    // 0.149 s.
    EXPECT_GT(listen(2.0f).front(), 1.2 / 6.7);
    // The tolerance admits 0.14, 0.15 and 0.16 s, the window steps around 0.149 s.
    for (const double period : listen(2.0f)) EXPECT_NEAR(period, 1.0 / 6.7, 0.011);
}

TEST(AutoSwell, hidesThePickAndFadesIn) {
    // Ten times 0.03, so the swell takes 0.3 s.
    const float seconds = 0.03f * std::pow(100.0f, 0.5f);
    auto in = std::vector<float>(22050);
    const auto note = sineTone(220.0f, 1.0f, 44100.0f, 0.3f);
    in.insert(in.end(), note.begin(), note.end());
    const auto out = playerOf("OlvexMod2.AutoSwell", {{1, 0.5f}}).play({in}, 64)[0];
    const auto peak = [&](float from, float to) {
        const auto at = [&](float s) {
            return out.begin() + 22050 + static_cast<int>(44100.0f * s);
        };
        return *std::max_element(at(from), at(to));
    };
    EXPECT_LT(peak(0.0f, 0.1f * seconds), 0.02f * 0.3f);
    // Halfway the gain is 0.25, as in a square law. The 5 ms searched hold a whole period of 220
    // Hz, 4.5 ms, and therefore a crest.
    EXPECT_NEAR(peak(0.5f * seconds - 0.005f, 0.5f * seconds), 0.25f * 0.3f, 0.02f);
    EXPECT_NEAR(peak(1.1f * seconds, 1.0f), 0.3f, 0.01f);
}

}  // namespace
