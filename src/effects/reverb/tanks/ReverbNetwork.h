#pragma once

#include <array>
#include <vector>

#include "effects/reverb/tanks/revAllPass.h"
#include "effects/reverb/tanks/revComb.h"

/// One channel of the reverberator: eight combs side by side, then four all-passes in a row.
class ReverbNetwork {
public:
    enum Side : int32_t { Left, Right };

    ReverbNetwork();
    ReverbNetwork(const ReverbNetwork&) = delete;  // its elements point into its memory
    ReverbNetwork& operator=(const ReverbNetwork&) = delete;
    /// Main thread: the delays of this side, at this rate. Clears.
    void tune(Side side, int32_t rateHz);
    void clear() noexcept;
    // Held where the sound dies away.
    void setFeedback(float feedback) noexcept;
    void setDamp(float damp) noexcept;

    /// `in` and `out` may be the same memory. Silent before it is tuned.
    void process(const float* in, float* out, int32_t frames, float gain) noexcept;

private:
    std::array<revComb, 8> m_combs;
    std::array<revAllPass, 4> m_allPasses;
    std::vector<float> m_memory;
};
