#include "measure/tone.h"

#include <cmath>
#include <complex>
#include <numbers>

std::vector<float> sineTone(float hz, float seconds, float sampleRate, float amplitude) {
    std::vector<float> sound(static_cast<std::size_t>(seconds * sampleRate));
    const double perFrame = 2.0 * std::numbers::pi * hz / sampleRate;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        sound[i] = amplitude * static_cast<float>(std::sin(perFrame * static_cast<double>(i)));
    }
    return sound;
}

float toneLevel(std::span<const float> sound, double hz, double sampleRate) {
    const double length = static_cast<double>(sound.size());
    std::complex<double> sum = 0.0;
    double weights = 0.0;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // The window of Blackman and Harris.
        const double x = 2.0 * std::numbers::pi * static_cast<double>(i) / length;
        const double weight = 0.35875 - 0.48829 * std::cos(x) + 0.14128 * std::cos(2.0 * x) -
                              0.01168 * std::cos(3.0 * x);
        const double phase = -2.0 * std::numbers::pi * hz * static_cast<double>(i) / sampleRate;
        sum += weight * static_cast<double>(sound[i]) * std::polar(1.0, phase);
        weights += weight;
    }
    return static_cast<float>(2.0 * std::abs(sum) / weights);
}
