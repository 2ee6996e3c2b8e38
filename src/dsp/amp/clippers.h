#pragma once

#include <cstdint>

// Clippers of pedals. Each sample of `out` is the curve's mean on the way from one sample to
// another (means.h), or its plain value where both are the same. `out` is other memory.

/// Leaves a soft sound as it is, and bends each half of a loud one towards a ceiling of its own:
/// a - a^3 + ..., for the share a of the ceiling.
void clipRound(const float* from, const float* to, float* out, int32_t frames, float top,
               float bottom) noexcept;

/// Two transistors of a fuzz.
void clipByTransistors(const float* from, const float* to, float* out, int32_t frames) noexcept;

/// A pair of diodes, silicon or germanium, from an operating point that comes out as 0.
void clipByDiodes(const float* from, const float* to, float* out, int32_t frames,
                  float bias) noexcept;
void clipByGermanium(const float* from, const float* to, float* out, int32_t frames,
                     float bias) noexcept;

/// Straight up to 0.9, then a short knee towards 1.04.
void clipAtKnee(const float* from, const float* to, float* out, int32_t frames) noexcept;
