#pragma once

#include <cstdint>

/// Direct convolution of one block: out[k] = taps[0]*x[k] + taps[1]*x[k - 1] + ... Before x stand
/// the count - 1 samples that came earlier. `out` must not overlap them. A sample comes out the
/// same wherever the blocks are cut.
void firBlock(const float* taps, int32_t count, const float* x, float* out,
              int32_t frames) noexcept;
