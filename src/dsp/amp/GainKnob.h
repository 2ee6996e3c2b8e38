#pragma once

#include <array>

#include "dsp/filters/ThreeBands.h"

/// The band gains and crossovers of a knob at 0, 1/4, 1/2, 3/4 and 1.
using GainKnobTable = std::array<BandPoint, 5>;

/// A gain or volume knob as amplifiers have them: lows, middle and highs each follow it on a curve
/// of their own. A new knob fades in.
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
    /// For a switch: the gains glide to the knob within 8 blocks instead of some 150.
    void glideFast() noexcept { m_fastBlocks = 8; }

    /// The gains go a step towards the knob in every call. `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept;
    /// Forgets the sound that it heard.
    void clear() noexcept { m_bands = {}; }

private:
    const GainKnobTable* m_table = nullptr;
    float m_knob = 0.0f;   // its position
    int m_fastBlocks = 0;  // still to come
    BandMix m_target;
    BandMix m_now;
    ThreeBands m_bands;
};
