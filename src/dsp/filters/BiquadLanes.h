#pragma once

#include <cstdint>

#include "dsp/filters/biquadDesign.h"

/// A biquad in SIMD form: it runs over whole blocks, eight samples at a time. Between the blocks it
/// remembers how it would ring on, not the sound itself: where the plain recursion loses a low
/// filter in the noise of single precision (60 dB down at 20 Hz), this one stays clean.
class BiquadLanes {
public:
    BiquadLanes() { set({}); }
    void set(const BiquadCoefficients& c) noexcept;

    /// The filter's state: the next output if silence came in now, and the step from there to the
    /// one after.
    struct Ringing {
        float next = 0.0f;
        float step = 0.0f;
    };
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames, Ringing& ringing) const noexcept;

    /// What a group of eight does, as sums: of each input to the eight outputs and to the ringing
    /// after them, and of the ringing before them.
    struct Group {
        float heard[8][8];  // from one input to each output
        float toNext[8];    // from each input to the ringing after the eight
        float toStep[8];
        float nextHeard[8];  // from the ringing to each output, which also gets it whole
        float stepHeard[8];
        float nextToNext, stepToNext;  // from the ringing to itself, eight samples later
        float nextToStep, stepToStep;
    };
    /// The same for a single sample.
    struct Single {
        float heard;
        float toNext, toStep;
        float nextToStep, stepToStep;
    };

private:
    Group m_group;
    Single m_single;
    bool m_isFlat;  // as a band of an equaliser at 0 dB
};
