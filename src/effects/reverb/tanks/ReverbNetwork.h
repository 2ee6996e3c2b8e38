#pragma once

#include <array>

#include "dsp/delay/FixedDelays.h"
#include "dsp/envelopes/Glide.h"

/// One channel of the reverberator: eight feedback combs side by side, each with a low-pass in its
/// loop, then four all-passes in a row.
class ReverbNetwork {
public:
    enum Side : int32_t { Left, Right };
    static constexpr std::size_t kCombs = 8, kAllPasses = 4;

    /// Main thread: the delays of this side, at this rate. Clears.
    void tune(Side side, int32_t rateHz);
    void clear() noexcept;
    /// Held where the sound dies away.
    void setFeedback(float feedback) noexcept;
    /// 0: all treble comes back, 1: nothing does.
    void setDamp(float damp) noexcept;

    /// `in` and `out` may be the same memory. Silent before it is tuned.
    void process(const float* in, float* out, int32_t frames, float gain) noexcept;

private:
    void processPart(const float* in, std::span<float> out, float gain) noexcept;

    FixedDelays<kCombs> m_combs;
    FixedDelays<kAllPasses> m_allPasses;
    std::array<float, kCombs> m_lowPasses = {};  // the last output of each
    Glide m_feedback{0.03f}, m_damp{0.03f};
};
