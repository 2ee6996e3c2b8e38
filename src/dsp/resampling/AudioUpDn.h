#pragma once

#include <algorithm>
#include <cstdint>

#include "dsp/LibCommon.h"

/// Oversampling: raises a block to a multiple of its rate and brings it back. FiltAliasing does the
/// filtering between the two steps. `in` and `out` must not overlap.
class AudioUpDn : public LibCommon {
public:
    /// Upsamples by zero-order hold, repeating every sample for `factor` samples: writes frames *
    /// factor of them.
    static void upSample(const float* in, float* out, int32_t factor, int32_t frames) noexcept {
        for (int32_t i = 0; i < frames; ++i) out = std::fill_n(out, factor, in[i]);
    }
    /// Decimates, keeping the last of every `factor` samples: writes `frames` of them.
    static void downSample(const float* in, float* out, int32_t factor, int32_t frames) noexcept {
        for (int32_t i = 0; i < frames; ++i) out[i] = in[(i + 1) * factor - 1];
    }
};
