#include "dsp/amp/GainKnob.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace {

float nearer(float now, float target, float step) noexcept {
    const float left = target - now;
    return std::abs(left) < 1e-8f ? target : now + left * step;
}

}  // namespace

void GainKnob::updateParameters() noexcept {
    assert(m_table && "you must call setKnobData first");
    const KnobPlace place(m_knob);
    m_target = {};
    for (const int step : {0, 1}) {
        m_target.add((*m_table)[place.point + step], place.weight(step));
    }
    const bool isSilent = m_now.low == 0.0f && m_now.middle == 0.0f && m_now.high == 0.0f;
    if (!isSilent) return;
    m_now.lower = m_target.lower;
    m_now.upper = m_target.upper;
}

void GainKnob::process(const float* in, float* out, int frames) noexcept {
    const BandMix before = m_now;
    const float step = m_fastBlocks > 0 ? 0.5f : 0.02809301250211038f;
    m_fastBlocks = std::max(m_fastBlocks - 1, 0);
    m_now = {nearer(m_now.low, m_target.low, step), nearer(m_now.middle, m_target.middle, step),
             nearer(m_now.high, m_target.high, step), nearer(m_now.lower, m_target.lower, step),
             nearer(m_now.upper, m_target.upper, step)};
    m_bands.process(in, out, frames, before, m_now);
}
