#pragma once

#include <cstdint>
#include <span>

#include "core/AutoBuffer.h"

/// A limiter without look-ahead that keeps whatever a chain makes within reach of the volume. Its
/// gain falls at once, is the same on all channels, and is back 100 ms after the last peak. Until
/// then no sample is changed. Audio thread.
class OutputCeiling {
public:
    static constexpr float kHighest = 7.943282f;  // +18 dBFS

    /// In place; all channels are equally long. What isn't finite becomes 0.
    void process(std::span<AutoBuffer> channels, int32_t rateHz) noexcept;

private:
    double nextGain(double peak, int32_t rateHz) noexcept;

    double m_gain = 1.0;
    double m_release = 1.0;  // factor per frame
    int32_t m_held = 0;      // frames until the release begins
};
