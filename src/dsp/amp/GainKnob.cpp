/*
 * Mixes two neighbouring table rows by their KnobPlace weights; the point must be at most 3, since
 * the row after it is read too.
 */
#include "dsp/amp/GainKnob.h"

#include <cassert>

void GainKnob::updateParameters() noexcept {
    assert(m_table && "you must call setKnobData first");
    const KnobPlace place(m_knob);
    BandMix mix;
    for (const int step : {0, 1}) mix.add((*m_table)[place.point + step], place.weight(step));
    m_bands.set(mix);
}
