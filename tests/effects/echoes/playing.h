#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include "effects/EffectTest.h"
#include "measure/guitar.h"

// What the tests of delays and springs share.
namespace playing {

using Channels = FxPlayer::Channels;

using Test = EffectTest;

/// At 120 BPM.
inline FxPlayer player(std::string_view key, const Values& values = {}) {
    return playerOf(key, values, 120.0f);
}

inline std::size_t framesIn(double seconds) {
    return static_cast<std::size_t>(seconds * g_sampleRate);
}

/// Chords on the left and single notes on the right, both from the middle of a note on.
inline Channels twoGuitars(double seconds) {
    static std::pair<float, std::vector<float>> known;
    if (known.first != g_sampleRate) known = {g_sampleRate, testGuitar(g_sampleRate)};
    const auto at = [](double second) { return known.second.begin() + framesIn(second); };
    const std::size_t frames = framesIn(seconds);
    return {{at(14.6), at(14.6) + frames}, {at(8.6), at(8.6) + frames}};
}

inline Channels click(double seconds, float height = 1.0f) {
    Channels sound{std::vector<float>(framesIn(seconds))};
    sound[0][0] = height;
    return sound;
}

inline double dot(std::span<const float> a, std::span<const float> b) {
    return std::inner_product(a.begin(), a.end(), b.begin(), 0.0, std::plus(),
                              std::multiplies<double>());
}
inline double energy(std::span<const float> sound) { return dot(sound, sound); }
/// Of `a` less `gain` times `b`.
inline double energyApart(std::span<const float> a, std::span<const float> b, double gain = 1.0) {
    double sum = 0.0;
    for (std::size_t i = 0; i < a.size(); ++i) sum += std::pow(a[i] - gain * b[i], 2);
    return sum;
}
inline double powerDb(double ratio) { return 10.0 * std::log10(ratio + 1e-30); }

}  // namespace playing
