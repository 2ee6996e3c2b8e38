#include "effects/builder/responses/responseRate.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/sampleRate.h"

namespace {

/// The interpolation kernel: a sine cardinal under a Hann window, with this many zero crossings on
/// each side.
constexpr double kCrossings = 24.0;

double kernelAt(double crossings) {
    if (crossings == 0.0) return 1.0;
    const double angle = std::numbers::pi * crossings;
    return std::sin(angle) / angle * (0.5 + 0.5 * std::cos(angle / kCrossings));
}

/// `step` samples of the response apart. Without what neither rate can hold, so nothing aliases.
std::vector<float> resampled(std::span<const float> response, double step, std::size_t taps) {
    const double crossings = std::min(1.0, 1.0 / step);  // of the kernel, in a sample
    const double reach = kCrossings / crossings;
    const auto interpolated = [&](double at) {
        const auto end = std::min(static_cast<double>(response.size()), at + reach);
        double sum = 0.0;
        for (double k = std::max(0.0, std::ceil(at - reach)); k < end; ++k) {
            sum += response[static_cast<std::size_t>(k)] * kernelAt((k - at) * crossings);
        }
        return static_cast<float>(sum * crossings * step);  // fewer taps weigh more each
    };
    std::vector<float> result(taps);
    for (std::size_t i = 0; i < taps; ++i) result[i] = interpolated(static_cast<double>(i) * step);
    // The kernel rings before a response that begins at once. Folded back, that keeps its level.
    const auto early = std::min(taps, static_cast<std::size_t>(reach / step) + 1);
    for (std::size_t i = 1; i < early; ++i) result[i] += interpolated(-static_cast<double>(i) * step);
    return result;
}

}  // namespace

std::vector<float> atCurrentRate(std::span<const float> response, float rateHz, std::size_t most) {
    constexpr float kSlowest = 1000.0f, kFastest = 1e6f;
    const float rate = g_sampleRate;
    const bool known = rateHz >= kSlowest && rateHz <= kFastest;
    if (!known || rateHz == rate) {
        const auto used = response.first(std::min(most, response.size()));
        return {used.begin(), used.end()};
    }
    const double step = static_cast<double>(rateHz) / rate;
    const auto whole = static_cast<std::size_t>(std::ceil(static_cast<double>(response.size()) / step));
    return resampled(response, step, std::min(most, whole));
}
