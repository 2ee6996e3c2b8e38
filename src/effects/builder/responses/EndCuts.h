/*
 * Runs a block in place through a high-pass and then a low-pass, each with a resting set of
 * coefficients for the end of its knob where it is off.
 */
#pragma once

#include <span>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/builder/rows.h"

/// A low cut that is off at 0, and a high cut that is off at 1.
class EndCuts {
public:
    // A taper gain of 0 gives 20 Hz, a gain of 1 gives 700 Hz.
    static float lowHz(float knob) noexcept {
        return 680.0f * KnobTaper::gainAt(0, turned(knob)) + 20.0f;
    }
    static float highHz(float knob) noexcept {
        return 11000.0f * KnobTaper::gainAt(0, turned(knob)) + 3000.0f;
    }

    void setLow(float knob) noexcept {
        // Compares the raw knob, so only exactly 0 is off; other values design a filter.
        m_low.setCoefficients(knob == 0.0f ? kOff : biquad::highPass(0.0f, lowHz(knob), 1.0f));
    }
    void setHigh(float knob) noexcept {
        m_high.setCoefficients(knob == 1.0f ? kOff : biquad::lowPass(0.0f, highHz(knob), 1.0f));
    }
    void process(std::span<float> block) noexcept {
        const auto frames = static_cast<int32_t>(block.size());
        m_low.process(block.data(), block.data(), frames);
        m_high.process(block.data(), block.data(), frames);
    }

private:
    static constexpr BiquadCoefficients kOff = {};

    FiltBiquad m_low;
    FiltBiquad m_high;
};
