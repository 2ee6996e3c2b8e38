#pragma once

#include <array>

#include "dsp/filters/ThreeBands.h"

/// The band gains and crossovers of a knob at 0, 1/4, 1/2, 3/4 and 1.
using GainKnobTable = std::array<BandPoint, 5>;

/// A gain or volume knob as amplifiers have them: lows, middle and highs each follow it on a curve
/// of their own.
class GainKnob {
public:
    /// Before the first position. The table outlives the knob.
    void setKnobData(const GainKnobTable& table) noexcept { m_table = &table; }
    void setKnobPosition(float knob) noexcept {
        m_knob = knob;
        updateParameters();
    }
    /// Again after a change of rate or table: the crossovers are set for the current rate.
    void updateParameters() noexcept;

    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept {
        m_bands.process(in, out, frames);
    }
    void clear() noexcept { m_bands.clear(); }

private:
    const GainKnobTable* m_table = nullptr;
    float m_knob = 0.0f;  // its position
    ThreeBands m_bands{0.035f};
};
