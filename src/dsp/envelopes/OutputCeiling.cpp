#include "dsp/envelopes/OutputCeiling.h"

#include <algorithm>
#include <cmath>

namespace {

// The hold outlasts a wave of the lowest string, so that a steady note isn't distorted.
constexpr double kHoldSeconds = 0.035;
constexpr double kReleaseSeconds = 1.0;  // 6 dB a second after 6 dB: no faster than notes decay
constexpr double kQuickReleaseSeconds = 0.065;
// No music is 20 dB too loud: that is a fault, and what follows is to be heard again soon.
constexpr double kFault = 0.1;
constexpr double kNearCeiling = 0.9;

bool staysBelow(float highest, std::span<const float> channel) noexcept {
    int above = 0;
    for (const float sample : channel) {
        above |= !(std::abs(sample) <= highest);  // also what is no number
    }
    return !above;
}

}  // namespace

void OutputCeiling::process(std::span<float* const> channels, int32_t frames, int32_t rateHz,
                            float volume) noexcept {
    const float highest = std::min(kHighest, kHighestBeforeVolume * volume);
    const auto isBelow = [=](const float* channel) {
        return staysBelow(highest, {channel, static_cast<std::size_t>(frames)});
    };
    if (m_gain == 1.0 && std::ranges::all_of(channels, isBelow)) return;
    for (int32_t i = 0; i < frames; ++i) {
        float peak = 0.0f;
        for (float* const channel : channels) {
            float& sample = channel[i];
            if (!std::isfinite(sample)) sample = 0.0f;
            peak = std::max(peak, std::abs(sample));
        }
        const double gain = nextGain(peak, highest, rateHz);
        for (float* const channel : channels) {
            channel[i] = static_cast<float>(channel[i] * gain);
        }
    }
}

/// The release is a straight line in decibels.
double OutputCeiling::nextGain(double peak, double highest, int32_t rateHz) noexcept {
    if (m_held == 0) {
        m_gain = std::min(m_gain * m_release, 1.0);
    } else if (--m_held == 0) {
        const double seconds = m_gain < kFault ? kQuickReleaseSeconds : kReleaseSeconds;
        m_release = std::pow(m_gain, -1.0 / (seconds * rateHz));
    }
    if (peak * m_gain > highest) m_gain = highest / peak;
    if (m_gain < 1.0 && peak * m_gain > kNearCeiling * highest) {
        m_held = static_cast<int32_t>(kHoldSeconds * rateHz);
    }
    return m_gain;
}
