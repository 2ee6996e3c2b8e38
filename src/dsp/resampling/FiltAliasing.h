#pragma once

#include <cstdint>
#include <vector>

#include "dsp/LibCommon.h"

/// The anti-aliasing filter, a steep low-pass around an oversampled stage: it takes away what
/// AudioUpDn::upSample mirrors up, and what AudioUpDn::downSample would mirror down.
class FiltAliasing : public LibCommon {
public:
    FiltAliasing() { setOversampling(2); }
    /// Designs for the current rate. Below 40 kHz the factor is always 2; a factor other than 2 or
    /// 3 keeps the response there is.
    void setOversampling(int32_t factor);
    /// Makes up for a curve in the oversampled section that gives its mean between two samples
    /// (dsp/amp/means.h), until the next design: for its delay, and for this share of what it takes
    /// from the highs.
    void makeUpForMean(float share) noexcept;
    int32_t oversampling() const noexcept { return m_factor; }
    const std::vector<float>& taps() const noexcept { return m_taps; }

    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;
    /// Forgets the sound that it heard.
    void clear() noexcept;

private:
    static constexpr int32_t kChunk = 256;

    std::vector<float> m_taps;
    std::vector<float> m_line;  // the samples before the block, then up to a chunk of it
    int32_t m_factor = 2;
};
