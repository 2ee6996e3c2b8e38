#pragma once

#include <algorithm>
#include <cstdint>

#include "dsp/fir/Convolver.h"

/// An FIR whose length and taps are set one after the other. What changes while it plays is better
/// served by a LiveFir.
class DirectFir {
public:
    /// Allocates, and forgets what was played. The taps are 0 until they are set.
    void setLength(int32_t taps) {
        m_taps = std::max(taps, 0);
        m_convolver = Convolver(std::vector<float>(static_cast<std::size_t>(m_taps)));
    }
    void setCoefficients(const float* taps) noexcept {
        m_convolver.replaceTaps({taps, static_cast<std::size_t>(m_taps)});
    }
    int32_t length() const noexcept { return m_taps; }

    /// `in` and `out` may be the same. Without taps the signal passes as it is.
    void process(const float* in, float* out, int32_t frames) noexcept {
        m_convolver.process(in, out, frames);
    }

private:
    int32_t m_taps = 0;
    Convolver m_convolver;
};
