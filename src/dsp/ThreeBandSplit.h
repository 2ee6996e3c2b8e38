#pragma once

#include <cstdint>

/// Two one-pole low-passes cut the signal into a low, a middle and a high band, which add up to the
/// input again; each has its gain. The heart of gain knobs and tone stacks.
class ThreeBandSplit {
public:
    /// Coefficients of the low-passes: FiltOnePole::lowPassCoefficient of the crossovers.
    void setCrossovers(float low, float high) noexcept {
        m_c1 = low;
        m_c2 = high;
    }
    void setGains(float low, float middle, float high) noexcept {
        m_low = low;
        m_middle = middle;
        m_high = high;
    }
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;
    void clear() noexcept { m_y1 = m_y2 = 0.0f; }

private:
    float m_c1 = 1.0f;
    float m_c2 = 1.0f;
    float m_low = 1.0f;
    float m_middle = 1.0f;
    float m_high = 1.0f;
    float m_y1 = 0.0f;
    float m_y2 = 0.0f;
};
