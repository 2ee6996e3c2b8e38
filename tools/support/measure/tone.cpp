/*
 * Makes plain tones and measures them. toneLevel() compares a sound with a wave of one exact
 * frequency, which need not fall on a bin of a transform. centsFrom() calls it again and again,
 * first along a grid and then ever closer around the best place so far.
 */
#include "measure/tone.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

std::vector<float> sineTone(float hz, float seconds, float sampleRate, float amplitude) {
    std::vector<float> sound(static_cast<std::size_t>(seconds * sampleRate));
    const double perFrame = 2.0 * std::numbers::pi * hz / sampleRate;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // The phase comes from the index each time, so rounding doesn't add up over a long tone.
        sound[i] = amplitude * static_cast<float>(std::sin(perFrame * static_cast<double>(i)));
    }
    return sound;
}

double blackmanHarris(double angle) {
    return 0.35875 - 0.48829 * std::cos(angle) + 0.14128 * std::cos(2.0 * angle) -
           0.01168 * std::cos(3.0 * angle);
}

float sharpestBend(std::span<const float> sound) {
    float most = 0.0f;
    for (std::size_t i = 2; i < sound.size(); ++i) {
        // A step from 0 to 1 gives 1, a straight slope gives 0.
        most = std::max(most, std::abs(sound[i] - 2.0f * sound[i - 1] + sound[i - 2]));
    }
    return most;
}

float toneLevel(std::span<const float> sound, double hz, double sampleRate) {
    const double length = static_cast<double>(sound.size());
    std::complex<double> sum = 0.0;
    double weights = 0.0;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const double weight =
            blackmanHarris(2.0 * std::numbers::pi * static_cast<double>(i) / length);
        const double phase = -2.0 * std::numbers::pi * hz * static_cast<double>(i) / sampleRate;
        sum += weight * static_cast<double>(sound[i]) * std::polar(1.0, phase);
        weights += weight;
    }
    // A real sine has half its amplitude at the negative frequency, hence the 2. Dividing by the
    // sum of the weights takes the window's own gain out.
    return static_cast<float>(2.0 * std::abs(sum) / weights);
}

float centsFrom(std::span<const float> sound, double aroundHz, double sampleRate) {
    // The first steps are narrower than the tone's peak; then they are halved.
    const double binHz = sampleRate / static_cast<double>(sound.size());
    // One second around 440 Hz has bins of 1 Hz, so two bins make steps of about 7.9 cents. The
    // limit of 25 is for short sounds, whose bins are wide.
    double step = std::min(25.0, 1200.0 * std::log2(1.0 + 2.0 * binHz / aroundHz));
    double best = 0.0;
    float highest = -1.0f;
    const auto consider = [&](double cents) {
        const float level = toneLevel(sound, aroundHz * std::exp2(cents / 1200.0), sampleRate);
        if (level > highest) highest = level, best = cents;
    };
    for (double cents = -100.0; cents <= 100.0; cents += step) consider(cents);
    while ((step /= 2.0) > 0.05) {
        // Kept apart, because the first call may move `best` and the second must still look on the
        // other side of the old place.
        const double middle = best;
        consider(middle - step);
        consider(middle + step);
    }
    return static_cast<float>(best);
}
