#include "effects/pitch/guitar/SpectrumMerger.h"

#include <functional>

namespace {

/// Adds half of the envelope that runs in straight lines through the bins that `beats` both of
/// their neighbours.
template <class Beats>
void addHalfEnvelope(const GuitarSpectrum& s, GuitarSpectrum& sum, Beats beats) noexcept {
    constexpr int kLast = std::tuple_size_v<GuitarSpectrum> - 1;
    for (int from = 0, to = 1; to <= kLast; ++to) {
        if (to < kLast && !(beats(s[to], s[to - 1]) && beats(s[to], s[to + 1]))) continue;
        const float slope = (s[to] - s[from]) / static_cast<float>(to - from);
        for (int k = from; k < to; ++k) {
            sum[k] += 0.5f * std::max(0.0f, s[from] + slope * static_cast<float>(k - from));
        }
        from = to;
    }
    sum[kLast] += 0.5f * s[kLast];
}

/// The line half way between the upper and the lower envelope.
void smooth(const GuitarSpectrum& spectrum, GuitarSpectrum& result) noexcept {
    result = {};
    addHalfEnvelope(spectrum, result, std::greater<>());
    addHalfEnvelope(spectrum, result, std::less<>());
}

float quotient(float dividend, float divisor) noexcept {
    return divisor > 0.0f ? dividend / divisor : 1.0f;
}

}  // namespace

bool SpectrumMerger::advance(std::span<const GuitarSpectrum> positions,
                             GuitarSpectrum& result) noexcept {
    const int stage = m_next++;
    if (stage == 0) {
        m_stages[0] = {};
        for (const GuitarSpectrum& position : positions) {
            std::ranges::transform(m_stages[0], position, m_stages[0].begin(),
                                   [](float most, float one) { return std::max(most, one); });
        }
    } else if (stage < std::ssize(m_stages)) {
        smooth(m_stages[stage - 1], m_stages[stage]);
    } else {
        joinBands(result);
        m_next = kIdle;
    }
    return m_next == kIdle;
}

void SpectrumMerger::joinBands(GuitarSpectrum& result) const noexcept {
    constexpr int kMiddle = 16, kTreble = 64;  // bins: 172 and 689 Hz
    const auto& [raw, once, twice, thrice] = m_stages;
    // Each band is scaled to meet the one above it.
    const float middleGain = quotient(thrice[kTreble], twice[kTreble - 1]);
    const float bassGain = middleGain * quotient(twice[kMiddle], once[kMiddle - 1]);
    result = thrice;
    for (int k = 0; k < kTreble; ++k) {
        result[k] = k < kMiddle ? bassGain * once[k] : middleGain * twice[k];
    }
    result.back() = 0.0f;
}
