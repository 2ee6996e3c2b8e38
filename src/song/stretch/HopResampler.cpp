/*
 * Resamples one channel hop by hop, and crossfades to the plain input where the ratio becomes 1.
 * reset() has to come before the first process(), as it makes the resampler. That one keeps
 * running beneath the direct samples, so its state fits when the ratio changes.
 */
#include "song/stretch/HopResampler.h"

#include <libresample.h>

#include <algorithm>
#include <cmath>

HopResampler::HopResampler()
    : m_unused(resample_open(1, 0.5, 2.0), resample_close), m_resampler(nullptr, resample_close) {}

void HopResampler::reset(float ratio) {
    m_resampler.reset(resample_dup(m_unused.get()));
    m_input.fill(0.0f);
    m_isDirect = ratio == 1.0f;
}

int HopResampler::heldSamples() const { return resample_get_filter_width(m_unused.get()); }

std::span<const float> HopResampler::process(std::span<const float, kHop> hop, float ratio) {
    float* const newest = std::shift_left(m_input.data(), m_input.data() + 2 * kHop, kHop);
    std::ranges::copy(hop, newest);
    const float directFrom = m_isDirect;
    // A ratio of 2 gives a factor of 0.5, so 1024 samples become about 512. When the ratio leaves
    // 1, this hop only fades, and the new ratio counts from the next one.
    const double factor = m_isDirect ? 1.0 : 1.0 / ratio;  // both ways keep pace while they fade
    m_isDirect = ratio == 1.0f;
    int used = 0;
    const int count = resample_process(m_resampler.get(), factor, newest, kHop, 0, &used,
                                       m_output.data(), static_cast<int>(m_output.size()));
    const auto output = std::span(m_output).first(static_cast<std::size_t>(std::max(count, 0)));
    if (factor != 1.0) return output;
    // The resampler lags by the samples it holds, so the direct ones are taken from as far back.
    // For 1024 samples they start heldSamples() before `newest`.
    const float* const direct = newest + kHop - heldSamples() - count;
    for (int i = 0; i < count; ++i) {
        const float share = std::lerp(directFrom, float(m_isDirect), float(i) / float(count));
        output[i] = std::lerp(output[i], direct[i], share);
    }
    return output;
}
