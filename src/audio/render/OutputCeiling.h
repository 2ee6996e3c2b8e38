#pragma once

#include <cstdint>
#include <span>

/// The limiter behind the volume, without look-ahead: nothing clips at the output. Its gain falls
/// at once, is the same on all channels, and comes back so slowly that a note fades as it was
/// played. While it is 1, no sample is changed. Audio thread.
class OutputCeiling {
public:
    static constexpr float kHighest = 0.9660509f;  // -0.3 dBFS

    /// In place; all channels hold `frames` samples. What isn't finite becomes 0.
    void process(std::span<float* const> channels, int32_t frames, int32_t rateHz) noexcept;

private:
    double nextGain(double peak, int32_t rateHz) noexcept;

    double m_gain = 1.0;
    double m_release = 1.0;  // factor per frame
    int32_t m_held = 0;      // frames until the release begins
};
