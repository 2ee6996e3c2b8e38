#pragma once

#include <cstdint>

/// A feedback comb filter with a low-pass in its loop. It works on a buffer of its owner.
class revComb {
public:
    void setBuffer(float* buffer, int32_t length) noexcept;
    /// The buffer; the low-pass keeps what it heard.
    void clear() noexcept;
    /// 0: all treble comes back, 1: nothing does.
    void setDamp(float damp) noexcept {
        m_damp1 = damp;
        m_damp2 = 1.0f - damp;
    }
    void setFeedback(float feedback) noexcept { m_feedback = feedback; }

    float process(float in) noexcept;
    void processBlock(const float* in, float* out, int32_t frames) noexcept;
    /// Adds its sound to `sum`, which is other memory than `in`.
    void addBlock(const float* in, float* sum, int32_t frames) noexcept;
    /// The same for a comb whose damping is always 0, at less cost.
    void addUndamped(const float* in, float inGain, float* sum, int32_t frames) noexcept;

private:
    /// At most to the end of the buffer.
    void advance(int32_t frames) noexcept {
        m_position += frames;
        if (m_position == m_length) m_position = 0;
    }

    float m_feedback = 0.0f;
    float m_filterStore = 0.0f;
    float m_damp1 = 0.0f;
    float m_damp2 = 1.0f;
    float* m_buffer = nullptr;
    int32_t m_length = 0;
    int32_t m_position = 0;
};
