/*
 * Runs a block in place through a low shelf at 150 Hz, a peak at 2 kHz and a high shelf at 5 kHz,
 * in that order. Each setter redesigns only its own filter.
 */
#pragma once

#include <span>

#include "dsp/filters/FiltBiquad.h"
#include "effects/builder/rows.h"

/// Bass, middle and treble behind a response, 15 dB up and down.
class BandTone {
public:
    void setBass(float knob) noexcept { m_bass.designLowShelf(decibels(knob), 150.0f, 0.7f); }
    void setMiddle(float knob) noexcept { m_middle.designPeaking(decibels(knob), 2000.0f, 0.7f); }
    void setTreble(float knob) noexcept { m_treble.designHighShelf(decibels(knob), 5000.0f, 0.7f); }
    void process(std::span<float> block) noexcept {
        for (FiltBiquad* filter : {&m_bass, &m_middle, &m_treble}) {
            filter->process(block.data(), block.data(), static_cast<int32_t>(block.size()));
        }
    }

private:
    // Flat in the middle: where turned gives 0.5, 30 * 0.5 - 15 is 0 dB.
    static float decibels(float knob) noexcept { return 30.0f * turned(knob) - 15.0f; }

    FiltBiquad m_bass;
    FiltBiquad m_middle;
    FiltBiquad m_treble;
};
