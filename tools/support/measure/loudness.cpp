/*
 * Weights a sound with two filters in a row, a shelf that lifts the highs and a low cut, and turns
 * the mean of its squares into LUFS. loudness() gathers the power in short steps, joins them to
 * overlapping blocks and leaves out the quiet ones in two passes of gated(). loudnessDb() takes
 * one mean over everything.
 */
#include "measure/loudness.h"

#include <cmath>
#include <limits>
#include <numbers>

#include "dsp/sampleRate.h"

namespace {

struct Filter {
    double b0, b1, b2, a1, a2;
    double s1 = 0.0, s2 = 0.0;

    // s1 and s2 carry the past from sample to sample, so each channel needs filters of its own
    // that start at zero.
    double operator()(double x) {
        const double y = b0 * x + s1;
        s1 = b1 * x - a1 * y + s2;
        s2 = b2 * x - a2 * y;
        return y;
    }
};

/// The standard tells coefficients for 48 kHz; these are the analogue filters behind them.
Filter headShelf(double rate) {
    const double k = std::tan(std::numbers::pi * 1681.974450955533 / rate);
    const double q = 0.7071752369554196, high = 1.584864701130855, band = 1.258720930232562;
    const double a0 = 1.0 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2.0 * (k * k - high) / a0,
            (high - band * k / q + k * k) / a0, 2.0 * (k * k - 1.0) / a0,
            (1.0 - k / q + k * k) / a0};
}

Filter lowCut(double rate) {
    const double k = std::tan(std::numbers::pi * 38.13547087602444 / rate);
    const double q = 0.5003270373238773;
    const double a0 = 1.0 + k / q + k * k;
    // The numerator isn't divided by a0, as in the standard's own table; dividing would lower each
    // result a little.
    return {1.0, -2.0, 1.0, 2.0 * (k * k - 1.0) / a0, (1.0 - k / q + k * k) / a0};
}

double toLufs(double power) { return -0.691 + 10.0 * std::log10(power); }

/// The mean of all blocks louder than the gate.
double gated(const std::vector<double>& blocks, double gateLufs) {
    double sum = 0.0;
    int count = 0;
    for (const double power : blocks) {
        // A silent block has minus infinity, which no gate lets through, not even one of minus
        // infinity. So silence ends with a count of 0.
        if (toLufs(power) <= gateLufs) continue;
        sum += power;
        ++count;
    }
    return count ? toLufs(sum / count) : -std::numeric_limits<double>::infinity();
}

}  // namespace

double loudness(std::span<const std::vector<float>> channels, double sampleRate) {
    // In steps of 100 ms; a block is four of them.
    const auto step = static_cast<std::size_t>(sampleRate / 10.0);
    // Whole steps only: a shorter rest at the end is left out. The first channel sets the length,
    // and the others must be at least as long.
    std::vector<double> steps(channels[0].size() / step);
    for (const std::vector<float>& channel : channels) {
        Filter shelf = headShelf(sampleRate), cut = lowCut(sampleRate);
        for (std::size_t i = 0; i < steps.size() * step; ++i) {
            const double heard = cut(shelf(static_cast<double>(channel[i])));
            steps[i / step] += heard * heard / static_cast<double>(step);
        }
    }
    std::vector<double> blocks;
    // Each step from the fourth on ends a block, so blocks overlap by three quarters. A sound
    // below 400 ms has none and gives minus infinity.
    for (std::size_t i = 3; i < steps.size(); ++i) {
        blocks.push_back((steps[i - 3] + steps[i - 2] + steps[i - 1] + steps[i]) / 4.0);
    }
    // The inner pass drops what is below -70 LUFS; 10 below its mean is the gate of the outer one.
    // Blocks at -20 and -60 average about -23, so the gate is -33 and the result -20.
    return gated(blocks, gated(blocks, -70.0) - 10.0);
}

double loudnessDb(std::span<const float> sound) {
    const auto rate = static_cast<double>(g_sampleRate);
    Filter shelf = headShelf(rate), cut = lowCut(rate);
    double power = 0.0;
    for (const float sample : sound) {
        const double heard = cut(shelf(static_cast<double>(sample)));
        power += heard * heard;
    }
    return toLufs(power / static_cast<double>(sound.size()));
}
