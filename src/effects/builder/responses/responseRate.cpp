#include "effects/builder/responses/responseRate.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/toInt.h"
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

/// A tap for every `step` samples of the response, without what the lower rate can't hold.
std::vector<float> resampled(std::span<const float> response, double step, int taps) {
    const double crossings = std::min(1.0, 1.0 / step);  // of the kernel, in a sample
    const double reach = kCrossings / crossings;
    const auto tapAt = [&](int tap) {
        const double at = tap * step;
        const int end = std::min(toInt(response.size()), toInt(std::ceil(at + reach)));
        double sum = 0.0;
        for (int k = std::max(0, toInt(std::ceil(at - reach))); k < end; ++k) {
            sum += response[k] * kernelAt((k - at) * crossings);
        }
        return static_cast<float>(sum * crossings * step);  // fewer taps weigh more each
    };
    std::vector<float> result;
    for (int i = 0; i < taps; ++i) result.push_back(tapAt(i));
    // The kernel rings before a response that begins at once. Folded back, that keeps its level.
    const int early = std::min(taps, toInt(reach / step) + 1);
    for (int i = 1; i < early; ++i) result[i] += tapAt(-i);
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
    const int whole = toInt(std::ceil(response.size() / step));
    return resampled(response, step, std::min(toInt(most), whole));
}
