#pragma once

#include <span>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/builder/rows.h"

/// A low cut that is off at 0, and a high cut that is off at 1.
class EndCuts {
public:
    static float lowHz(float knob) noexcept {
        return 680.0f * KnobTaper::gainAt(0, turned(knob)) + 20.0f;
    }
    static float highHz(float knob) noexcept {
        return 11000.0f * KnobTaper::gainAt(0, turned(knob)) + 3000.0f;
    }

    void setLow(float knob) noexcept {
        m_cutsLow = knob != 0.0f;
        m_low.designHighPass(0.0f, lowHz(knob), 1.0f);
    }
    void setHigh(float knob) noexcept {
        m_cutsHigh = knob != 1.0f;
        m_high.designLowPass(0.0f, highHz(knob), 1.0f);
    }
    void process(std::span<float> block) noexcept {
        const auto frames = static_cast<int32_t>(block.size());
        if (m_cutsLow) m_low.process(block.data(), block.data(), frames);
        if (m_cutsHigh) m_high.process(block.data(), block.data(), frames);
    }

private:
    bool m_cutsLow = false;
    bool m_cutsHigh = false;
    FiltBiquad m_low;
    FiltBiquad m_high;
};
