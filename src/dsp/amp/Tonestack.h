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

    Tonestack() { updateParameters(); }

    /// Heard from the next updateParameters on.
    void setType(int type) noexcept;
    /// Each from 0 to 1.
    void setControls(float bass, float middle, float treble) noexcept;
    /// Again after a change of rate or type. What is playing glides over.
    void updateParameters() noexcept;
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept {
        m_bands.process(in, out, frames);
    }
    void clear() noexcept { m_bands.clear(); }

private:
    int m_type = JCM800;
    float m_bass = 0.0f;  // where the controls stand
    float m_middle = 0.0f;
    float m_treble = 0.0f;
    ThreeBands m_bands;
};
