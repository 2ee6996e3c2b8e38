/*
 * Makes test sounds, plays them through an effect and measures the result in dB against reference
 * filters. The design functions turn frequency, Q and gain into the coefficients of a Biquad,
 * which holds no memory: the caller owns the state. A test can therefore design a new filter for
 * every sample of a sweep and carry one state through all of them. Detector, in contrast, keeps
 * its level itself.
 */
#pragma once

// What the tests of compressors, filters and equalisers share. The cookbook and the detector are
// written out here once more, plainly and in double precision, as references.

#include <gtest/gtest.h>

#include <algorithm>
#include <complex>
#include <numbers>
#include <random>

#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "dsp/response.h"
#include "effects/EffectTest.h"
#include "measure/tone.h"

namespace studio {

using Sound = std::vector<float>;

using Test = EffectTest;

inline Sound play(FxPlayer& player, const Sound& in) { return player.play({in}, 64)[0]; }
inline float meter(FxPlayer& player, int dataId) {
    // Starts as NaN, so a call that fails to write a reading can't pass a later comparison by
    // chance.
    float reading = NAN;
    EXPECT_TRUE(player.fx().getRealtimeData(dataId, &reading, sizeof reading));
    return reading;
}

inline std::size_t frames(double seconds) {
    return static_cast<std::size_t>(seconds * g_sampleRate);
}
inline Sound sine(float hz, float db, float seconds) {
    return sineTone(hz, seconds, g_sampleRate, dbToGain(db));
}
inline Sound noise(float seconds, unsigned seed = 1) {
    std::minstd_rand random(seed);
    Sound sound(frames(seconds));
    for (float& sample : sound) sample = std::uniform_real_distribution(-0.3f, 0.3f)(random);
    return sound;
}
/// The gain that a tone has got by its last 50 ms.
inline float gainDbAtEnd(FxPlayer& player, const Sound& in) {
    const Sound out = play(player, in);
    return gainToDb(peakOf(std::span(out).last(frames(0.05))) / peakOf(in));
}
/// The power of the difference, in dB of the expected sound.
inline double differenceDb(std::span<const float> expected, std::span<const float> heard) {
    // The tiny start keeps equal sounds from giving the logarithm of zero. If `expected` is silent
    // or empty the result is plus infinity, which fails any upper limit. `heard` must be at least
    // as long as `expected`.
    double apart = 1e-30, all = 0.0;
    for (std::size_t i = 0; i < expected.size(); ++i) {
        apart += std::pow(expected[i] - heard[i], 2.0);
        all += std::pow(expected[i], 2.0);
    }
    return 10.0 * std::log10(apart / all);
}

inline double gainOf(double db) { return std::pow(10.0, db / 20.0); }
inline double taper(double v) {
    return v * (0.37623838 + v * (0.31467932 + v * (0.16335705 + v * 0.1445363)));
}

/// A peak detector: it always falls, and a louder sample pulls it up.
struct Detector {
    Detector(double attackSeconds, double releaseSeconds)
        : attack(1.0 - std::exp(-1.0 / (attackSeconds * g_sampleRate))),
          release(1.0 - std::exp(-1.0 / (releaseSeconds * g_sampleRate))) {}
    // The fall comes first and happens on every sample, so a steady input settles below its own
    // height: with 0.01 s attack and 0.08 s release at about 0.08 / 0.09 = 0.89 of it.
    double step(double x) {
        level -= level * release;
        if (std::abs(x) > level) level += (std::abs(x) - level) * attack;
        return level;
    }
    double attack, release, level = 0.0;
};

struct Biquad {
    std::complex<double> at(double hz) const {
        // `z` is a delay of one sample. At 0 Hz it is 1, and the response is the sum of the b's
        // over the sum of the a's.
        const auto z = std::polar(1.0, -2.0 * std::numbers::pi * hz / g_sampleRate);
        return (b0 + z * (b1 + z * b2)) / (a0 + z * (a1 + z * a2));
    }
    /// Transposed direct form II.
    double step(double x, std::array<double, 2>& state) const {
        // `y` must be taken before the state is replaced, since it needs the old `state[0]`.
        const double y = state[0] + b0 / a0 * x;
        state = {state[1] + (b1 * x - a1 * y) / a0, (b2 * x - a2 * y) / a0};
        return y;
    }
    double b0, b1, b2, a0, a1, a2;
};

namespace cookbook {

struct Corner {
    Corner(double hz, double q) {
        // The cap keeps the angle below half the sample rate, where the sine and with it `alpha`
        // would reach zero.
        const double w = 2.0 * std::numbers::pi * std::min(hz / g_sampleRate, 0.49);
        c = std::cos(w);
        alpha = std::sin(w) / (2.0 * q);
    }
    Biquad over(double b0, double b1, double b2) const {
        return {b0, b1, b2, 1 + alpha, -2 * c, 1 - alpha};
    }
    // `bell` unpacks these by position, so neither their number nor their order may change.
    double c, alpha;
};

inline Biquad lowPass(double hz, double q) {
    const Corner at(hz, q);
    return at.over((1 - at.c) / 2, 1 - at.c, (1 - at.c) / 2);
}
inline Biquad highPass(double hz, double q) {
    const Corner at(hz, q);
    return at.over((1 + at.c) / 2, -1 - at.c, (1 + at.c) / 2);
}
inline Biquad bandPass(double hz, double q) {
    const Corner at(hz, q);
    return at.over(at.alpha, 0, -at.alpha);
}
inline Biquad bell(double db, double hz, double q) {
    const auto [c, alpha] = Corner(hz, q);
    // Half the dB, because numerator and denominator each bring in `a`: the centre gets a * a, for
    // 6 dB about 1.995.
    const double a = gainOf(db / 2);
    return {1 + alpha * a, -2 * c, 1 - alpha * a, 1 + alpha / a, -2 * c, 1 - alpha / a};
}
/// `side` is 1 for a low shelf and -1 for a high one.
inline Biquad shelfOfQ(double side, double db, double hz, double q) {
    const Corner at(hz, q);
    const double a = gainOf(db / 2), c = side * at.c, edge = 2 * std::sqrt(a) * at.alpha;
    return {a * (a + 1 - (a - 1) * c + edge),  side * 2 * a * (a - 1 - (a + 1) * c),
            a * (a + 1 - (a - 1) * c - edge),  a + 1 + (a - 1) * c + edge,
            side * -2 * (a - 1 + (a + 1) * c), a + 1 + (a - 1) * c - edge};
}
inline double qOfSlope(double db, double slope) {
    // With slope 1 the first term vanishes and Q is 0.707 whatever the gain.
    return 1 / std::sqrt((gainOf(db / 2) + gainOf(-db / 2)) * (1 / slope - 1) + 2);
}
inline Biquad lowShelf(double db, double hz, double slope = 1) {
    return shelfOfQ(1, db, hz, qOfSlope(db, slope));
}
inline Biquad highShelf(double db, double hz, double slope = 1) {
    return shelfOfQ(-1, db, hz, qOfSlope(db, slope));
}
inline Biquad onePole(double hz) {
    const double pole = std::exp(-2.0 * std::numbers::pi * hz / g_sampleRate);
    return {1 - pole, 0, 0, 1, -pole, 0};
}

}  // namespace cookbook
}  // namespace studio
