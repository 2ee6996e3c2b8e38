#pragma once

#include "dsp/LibCommon.h"
#include "dsp/fir/Convolver.h"

/// The cabinet simulation of a classic amplifier: a convolution with its impulse response.
class CabSim : public LibCommon {
public:
    CabSim() { setCabinet(1); }
    /// 471 taps, or the time they take at 44,100 Hz when there are more.
    static int usualLength(float rateHz) noexcept;

    /// 0 passes the signal. Takes the response for the current rate, in its usual length. Main
    /// thread: may take long.
    void setCabinet(int index);
    /// Plays only so many taps of it.
    void setLength(int taps);
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept {
        m_convolver.process(in, out, frames);
    }
    void clear() noexcept { m_convolver.clear(); }

private:
    int m_index = 0;
    Convolver m_convolver;
};
