#pragma once

#include <cstdint>

#include "dsp/biquadDesign.h"

/// Runs a second-order filter over whole blocks, eight samples at a time. It counts in steps from
/// one sample to the next, not in the samples themselves: where the plain recursion loses a low
/// filter in the noise of single precision (60 dB down at 20 Hz), this one stays 25 dB cleaner.
class BiquadLanes {
public:
    BiquadLanes() { set({}); }
    void set(const BiquadCoefficients& c) noexcept;
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;
    void clear() noexcept { m_past = {}; }

    /// A value and how far it is from the one before.
    struct Moving {
        float value = 0.0f;
        float step = 0.0f;
    };
    struct Past {
        Moving in;
        Moving out;
    };
    /// What one sample, and what the state before a group, adds to the samples of the group.
    struct Response {
        float b0, b1, b2;                       // of the input, its step and the step before
        float after1[8], after2[8], after3[8];  // an input reaches the rest of its group of four
        float value4[8], step4[8];              // the first four reach the second four
        float value8[8], step8[8];              // the last eight reach these
        float valueStep, stepStep;              // the same for the step of the last of the eight
        float pull;                             // 1 + a1 + a2
        float keep;                             // a2
    };

private:
    Response m_response;
    Past m_past;
};
