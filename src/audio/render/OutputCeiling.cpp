#include "audio/render/OutputCeiling.h"

#include <algorithm>
#include <cmath>

namespace {

// The hold outlasts a wave of the lowest string, so that a steady note isn't distorted.
constexpr double kHoldSeconds = 0.035;
constexpr double kReleaseSeconds = 0.065;
constexpr double kNearCeiling = 0.9 * OutputCeiling::kHighest;

bool staysBelow(const AutoBuffer& channel) noexcept {
    int above = 0;
    for (const float sample : channel.span()) {
        above |= !(std::abs(sample) <= OutputCeiling::kHighest);  // also what is no number
    }
    return !above;
}

}  // namespace

void OutputCeiling::process(std::span<AutoBuffer> channels, int32_t rateHz) noexcept {
    if (channels.empty() || (m_gain == 1.0 && std::ranges::all_of(channels, staysBelow))) return;
    for (int32_t i = 0; i < channels[0].size; ++i) {
        float peak = 0.0f;
        for (AutoBuffer& channel : channels) {
            float& sample = channel.buffer()[i];
            if (!std::isfinite(sample)) sample = 0.0f;
            peak = std::max(peak, std::abs(sample));
        }
        const double gain = nextGain(peak, rateHz);
        for (AutoBuffer& channel : channels) {
            channel.buffer()[i] = static_cast<float>(channel.buffer()[i] * gain);
        }
    }
}

/// The release is a straight line in decibels, equally long from any depth.
double OutputCeiling::nextGain(double peak, int32_t rateHz) noexcept {
    if (m_held == 0) {
        m_gain = std::min(m_gain * m_release, 1.0);
    } else if (--m_held == 0) {
        m_release = std::pow(m_gain, -1.0 / (kReleaseSeconds * rateHz));
    }
    if (peak * m_gain > kHighest) m_gain = kHighest / peak;
    if (m_gain < 1.0 && peak * m_gain > kNearCeiling) {
        m_held = static_cast<int32_t>(kHoldSeconds * rateHz);
    }
    return m_gain;
}
