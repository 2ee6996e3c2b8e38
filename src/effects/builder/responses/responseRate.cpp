#include "effects/builder/responses/responseRate.h"

#include <algorithm>
#include <cmath>

#include "dsp/resampling/LinearResampler.h"
#include "dsp/sampleRate.h"

std::vector<float> atCurrentRate(std::span<const float> response, float rateHz, std::size_t most) {
    constexpr float kSlowest = 1000.0f, kFastest = 1e6f;
    const float rate = g_sampleRate;
    const bool known = rateHz >= kSlowest && rateHz <= kFastest;
    if (!known || rateHz == rate) {
        const auto used = response.first(std::min(most, response.size()));
        return {used.begin(), used.end()};
    }
    const double step = rateHz / rate;
    const auto needed = static_cast<std::size_t>(std::ceil(static_cast<double>(most) * step)) + 1;
    const auto source = response.first(std::min(needed, response.size()));
    std::vector<float> taps(
        std::min(most, static_cast<std::size_t>(static_cast<double>(source.size()) / step) + 1));
    LinearResampler resampler;
    resampler.setParameter(LinearResampler::Ratio, rate / rateHz);
    taps.resize(static_cast<std::size_t>(resampler.process(source, taps)));
    for (float& tap : taps) tap *= static_cast<float>(step);  // fewer taps weigh more each
    return taps;
}
