#pragma once

#include <cstdint>

#include "dsp/envelopes/OnePoleGlide.h"

/// The taper of a volume potentiometer: a position becomes a gain, and the gain glides (some 500
/// samples). It starts silent.
class KnobTaper {
public:
    KnobTaper() { m_gain.setShare(0.002f); }

    /// 1: stays low until the last third. 4 and 5: rise fast, then flatten. 6: linear. Any other:
    /// in between.
    void setTaperType(int32_t type) noexcept { m_type = type; }
    void set(float knob) noexcept { m_gain.set(gainAt(m_type, knob)); }
    static float gainAt(int32_t type, float knob) noexcept;

    /// Is at its position at once.
    void arrive() noexcept { m_gain.arrive(); }

    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept {
        m_gain.scale(in, out, frames);
    }

private:
    OnePoleGlide m_gain;
    int32_t m_type = 0;
};
