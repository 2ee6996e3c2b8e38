/*
 * Applies a ramp to a piece of a control step, which begins at frame `at`. Each public function
 * first looks for a ramp that stands still, where a constant gain or no work at all will do, and
 * otherwise hands a copy of the ramp to a loop. The caller keeps `at` plus the length within the
 * step, since a ramp goes on past its end.
 */
#include "dsp/envelopes/Ramp.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"
#include "dsp/math/multiply.h"

namespace {

// The ramps come by value: so the compiler knows that no sample is part of them.

HOT_LOOP void draw(float* values, int frames, const Ramp line, int at) noexcept {
    for (int i = 0; i < frames; ++i) values[i] = line.at(at + i);
}

HOT_LOOP void multiply(float* sound, int frames, const Ramp gain, int at) noexcept {
    for (int i = 0; i < frames; ++i) sound[i] *= gain.at(at + i);
}

HOT_LOOP void multiplyAdd(float* sum, const float* other, int frames, const Ramp gain,
                          int at) noexcept {
    for (int i = 0; i < frames; ++i) sum[i] += gain.at(at + i) * other[i];
}

HOT_LOOP void multiplyAdd(float* sum, const float* other, std::size_t frames, float gain) noexcept {
    for (std::size_t i = 0; i < frames; ++i) sum[i] += gain * other[i];
}

HOT_LOOP void blend(float* sound, const float* other, int frames, const Ramp share,
                    int at) noexcept {
    // With a share of 0.25, a sound of 0 and an other of 1, this gives 0.75.
    for (int i = 0; i < frames; ++i) sound[i] = other[i] + share.at(at + i) * (sound[i] - other[i]);
}

// A ramp that has just been told to go from 0 to 1 ends at 1 but still has a slope; only the next
// step, if it reaches for 1 again, stands there.
bool standsAt(const Ramp& ramp, float value) noexcept {
    return ramp.slope() == 0.0f && ramp.end() == value;
}

}  // namespace

void fill(std::span<float> values, const Ramp& line, int at) noexcept {
    if (line.slope() == 0.0f) return std::fill(values.begin(), values.end(), line.end());
    draw(values.data(), static_cast<int>(values.size()), line, at);
}

void scale(std::span<float> sound, const Ramp& gain, int at) noexcept {
    if (standsAt(gain, 1.0f)) return;
    if (gain.slope() == 0.0f) return multiply(sound, gain.end());
    multiply(sound.data(), static_cast<int>(sound.size()), gain, at);
}

void addScaled(std::span<float> sum, const float* other, const Ramp& gain, int at) noexcept {
    // `other` isn't read in this case.
    if (standsAt(gain, 0.0f)) return;
    if (gain.slope() == 0.0f) return multiplyAdd(sum.data(), other, sum.size(), gain.end());
    multiplyAdd(sum.data(), other, static_cast<int>(sum.size()), gain, at);
}

void crossfade(std::span<float> sound, const float* other, const Ramp& share, int at) noexcept {
    if (standsAt(share, 1.0f)) return;
    blend(sound.data(), other, static_cast<int>(sound.size()), share, at);
}
