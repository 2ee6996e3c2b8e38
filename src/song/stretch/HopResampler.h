#pragma once

#include <array>
#include <memory>
#include <span>

#include "song/stretch/PeakLockedFrames.h"

/// Plays the hops of one channel faster or slower, with libresample. At a ratio of 1 the samples go
/// past its low-pass filter; the way there and back is a crossfade.
class HopResampler {
public:
    static constexpr int kHop = PeakLockedFrames::kHop;

    HopResampler();
    void reset(float ratio);
    /// How many samples of the input it keeps back.
    int heldSamples() const;
    /// `ratio` runs from 0.5 to 2. What is returned holds until the next call.
    std::span<const float> process(std::span<const float, kHop> hop, float ratio);

private:
    using Handle = std::unique_ptr<void, void (*)(void*)>;

    Handle m_unused;  // designing its filter takes long, and it can't be cleared
    Handle m_resampler;
    std::array<float, 2 * kHop> m_input;  // the hop before, and this one
    std::array<float, 3 * kHop> m_output;
    bool m_isDirect = true;
};
