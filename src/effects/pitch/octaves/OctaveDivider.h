#pragma once

#include <array>
#include <span>

#include "dsp/envelopes/LevelMeter.h"
#include "dsp/filters/FiltBiquad.h"

/// The heart of an analogue octave pedal. A comparator with hysteresis turns the note into a square
/// wave, two flip-flops halve its frequency, and the note's own amplitude shapes what they give.
class OctaveDivider {
public:
    static constexpr std::size_t kMostFrames = 128;
    using Part = std::array<float, kMostFrames>;

    /// For the current rate.
    OctaveDivider();

    /// One and two octaves below `in`, without delay.
    void process(std::span<const float> in, Part& oneDown, Part& twoDown) noexcept;

private:
    FiltBiquad m_preFilter, m_oneSmoother, m_twoSmoother;
    LevelMeter m_upperPeak, m_lowerPeak, m_amplitude;
    int m_comparator = 0;  // -1 or 1, once a threshold was crossed
    unsigned m_rises = 0;  // its two lowest bits are the flip-flops
};
