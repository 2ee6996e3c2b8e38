#pragma once

#include <cmath>
#include <complex>
#include <numbers>
#include <span>

/// The gain of a filter at one frequency, from its impulse response.
inline double gainAt(std::span<const float> impulseResponse, double freqHz, double rate) {
    const double turn = -2.0 * std::numbers::pi * freqHz / rate;
    std::complex<double> sum = 0.0;
    for (std::size_t i = 0; i < impulseResponse.size(); ++i) {
        sum += static_cast<double>(impulseResponse[i]) * std::polar(1.0, turn * i);
    }
    return std::abs(sum);
}

inline double decibels(double gain) { return 20.0 * std::log10(gain); }
