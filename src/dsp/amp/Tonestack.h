#pragma once

#include "dsp/LibCommon.h"
#include "dsp/filters/ThreeBands.h"

/// A tone stack: bass, middle and treble as the passive circuits of 14 amplifiers have them, each
/// knob moving all bands.
class Tonestack : public LibCommon {
public:
    // clang-format off
    enum Type {
        Bassman59, JCM800, EVH3, Rect2, AC30TB, Dlx57, Dlx65,
        SuperSonic, AD30, Sansamp, DC30, DR103, Fire625, Route66,
    };
    // clang-format on

    Tonestack() { setControls(0.0f, 0.0f, 0.0f); }

    /// Heard from the next setControls on.
    void setType(int type) noexcept;
    /// Again after a change of rate. What is playing glides over.
    void setControls(float bass, float middle, float treble) noexcept;
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept;

private:
    int m_type = JCM800;
    BandMix m_target;
    BandMix m_now;
    int m_toGlide = 0;  // frames
    bool m_wasHeard = false;
    ThreeBands m_bands;
};
