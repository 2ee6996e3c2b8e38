#pragma once

#include <cstdint>

#include "dsp/LibCommon.h"

/// A one-pole (first-order) filter, or a smoother of single values. One object serves one purpose
/// at a time: all forms share the same memory. New, it passes its input.
class FiltOnePole : public LibCommon {
public:
    void setLowPassCutoff(float hz) noexcept;
    void setHighPassCutoff(float hz) noexcept;
    void setDcBlockCutoff(float hz) noexcept;
    void setDcBlockPole(float pole) noexcept { m_dcPole = pole; }
    /// The low-pass y = c*x + (1 - c)*y1, as tables of crossovers give it.
    void setLowPassCoefficient(float c) noexcept {
        m_b0 = c;
        m_a1 = c - 1.0f;
    }
    /// The coefficient c of a cutoff at the current rate: 1 - exp(-2 pi hz / rate).
    static float lowPassCoefficient(float hz) noexcept;
    void setSmoothedValue(float value) noexcept { m_y1 = value; }

    /// One step towards the target. (Knobs have a Glide.)
    float smooth(float target) noexcept { return m_y1 += (target - m_y1) * m_b0; }
    float smoothedValue() const noexcept { return m_y1; }

    // `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept {
        processLowPass(in, out, frames);
    }
    void processLowPass(const float* in, float* out, int32_t frames) noexcept;
    void processHighPass(const float* in, float* out, int32_t frames) noexcept;
    void processDcBlock(const float* in, float* out, int32_t frames) noexcept;
    void clear() noexcept { m_x1 = m_y1 = 0.0f; }

private:
    float m_b0 = 1.0f;
    float m_a1 = 0.0f;
    float m_dcPole = 0.0f;
    float m_highPass = 0.0f;
    float m_x1 = 0.0f;
    float m_y1 = 0.0f;
};
