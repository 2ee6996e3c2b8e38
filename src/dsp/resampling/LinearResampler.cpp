/*
 * Reads between input samples along straight lines, in two ways that share the last sample of the
 * block before. One steps at a set ratio and carries its position across blocks; the other fits
 * each input block to the whole output and ignores that position.
 */
#include "dsp/resampling/LinearResampler.h"

#include <algorithm>
#include <cmath>

namespace {

/// The value at `position`, which lies behind in[0] by less than one sample (`before` stands
/// there), or before the last sample.
float valueAt(double position, float before, std::span<const float> in) noexcept {
    // One is added before the cast, which would otherwise round -0.25 up to 0 as it does 0.25.
    const auto right = static_cast<std::size_t>(position + 1.0);
    const double share = position + 1.0 - static_cast<double>(right);
    const float left = right == 0 ? before : in[right - 1];
    return static_cast<float>((1.0 - share) * left + share * in[right]);
}

}  // namespace

void LinearResampler::setParameter(int32_t id, float value) noexcept {
    if (id == Ratio && value > 0.0f && std::isfinite(value)) m_step = 1.0 / value;
}

int32_t LinearResampler::process(std::span<const float> in, std::span<float> out) noexcept {
    if (in.empty()) return 0;
    const auto last = static_cast<double>(in.size() - 1);
    std::size_t written = 0;
    double position = m_position;
    for (; position < last && written < out.size(); position += m_step) {
        out[written++] = valueAt(position, m_last, in);
    }
    // With the output full, the rest of the input is skipped in whole steps, which keeps the
    // phase.
    if (position < last) position += std::ceil((last - position) / m_step) * m_step;
    // Counted from the next block, and at least -1, where m_last stands. At ratio 0.5, five
    // samples are read at 0 and 2; 4 becomes -1.
    m_position = std::max(position, last) - static_cast<double>(in.size());
    m_last = in.back();
    return static_cast<int32_t>(written);
}

void LinearResampler::resampleBlock(std::span<const float> in, std::span<float> out) noexcept {
    if (in.empty()) {
        std::ranges::fill(out, m_last);
        return;
    }
    const auto last = static_cast<double>(in.size() - 1);
    const double step = static_cast<double>(in.size()) / static_cast<double>(out.size());
    // The last output lands just before the last input.
    double position = step - 1.00001;
    for (float& sample : out) {
        sample = position < last ? valueAt(std::max(-1.0, position), m_last, in) : in.back();
        position += step;
    }
    m_last = in.back();
}
