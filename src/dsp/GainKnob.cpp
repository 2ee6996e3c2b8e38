/*
 * Turns a knob position into band gains, blended from two neighbouring table entries, and glides
 * towards them while processing.
 */
#include "dsp/GainKnob.h"

#include <cassert>

void GainKnob::setKnobPosition(float knob) noexcept {
    assert(m_table && "you must call setKnobData first");
    const KnobPlace place(knob);
    // Cleared first, because add() builds on what is there.
    m_target = {};
    for (const int step : {0, 1}) {
        m_target.add((*m_table)[place.point + step], place.weight(step));
    }
    // These two take effect at once; the other three are left to process().
    m_now.lower = m_target.lower;
    m_now.upper = m_target.upper;
}

void GainKnob::process(const float* in, float* out, int frames) noexcept {
    constexpr float kStep = 0.02809301250211038f;
    // One step per call, whatever the frames: from 0 towards 1 it goes to 0.028, then 0.055, and
    // is halfway after about 24 calls.
    m_now.low += (m_target.low - m_now.low) * kStep;
    m_now.middle += (m_target.middle - m_now.middle) * kStep;
    m_now.high += (m_target.high - m_now.high) * kStep;
    m_bands.process(in, out, frames, m_now);
}
