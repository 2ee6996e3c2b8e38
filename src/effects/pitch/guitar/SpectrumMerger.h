#pragma once

#include "effects/pitch/guitar/GuitarSpectrumAccumulator.h"

/// Makes one smooth spectrum of a guitar from those of its positions: their maximum, smoothed once
/// in the bass, twice in the middle and three times above. The work is spread over a few blocks.
class SpectrumMerger {
public:
    void begin() noexcept { m_next = 0; }
    bool isAtWork() const noexcept { return m_next != kIdle; }
    void cancel() noexcept { m_next = kIdle; }
    /// One piece of the work. True when `result` has been written.
    bool advance(std::span<const GuitarSpectrum> positions, GuitarSpectrum& result) noexcept;

private:
    static constexpr int kIdle = -1;

    void joinBands(GuitarSpectrum& result) const noexcept;

    int m_next = kIdle;
    std::array<GuitarSpectrum, 4> m_stages;  // smoothed from not at all to three times
};
