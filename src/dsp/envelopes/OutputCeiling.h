#pragma once

#include <cstdint>
#include <span>

/// The limiter behind the volume, without look-ahead. It has two ceilings: nothing clips at the
/// output, and what was too loud for music before the volume, such as a fault in an effect, stays
/// quiet at a low one. Its gain falls at once, is the same on all channels, and comes back so
/// slowly that a note fades as it was played. While it is 1, no sample is changed. Audio thread.
class OutputCeiling {
public:
    static constexpr float kHighest = 0.9660509f;             // -0.3 dBFS
    static constexpr float kHighestBeforeVolume = 7.943282f;  // +18 dBFS

    /// In place; all channels hold `frames` samples, to which the gain `volume` was applied. What
    /// isn't finite becomes 0.
    void process(std::span<float* const> channels, int32_t frames, int32_t rateHz,
                 float volume = 1.0f) noexcept;

private:
    double nextGain(double peak, double highest, int32_t rateHz) noexcept;

    double m_gain = 1.0;
    double m_release = 1.0;  // factor per frame
    int32_t m_held = 0;      // frames until the release begins
};
