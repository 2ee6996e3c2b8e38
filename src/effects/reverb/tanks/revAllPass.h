#pragma once

#include <cstdint>

/// Thickens the echoes and leaves their tone alone. It works on a buffer of its owner.
class revAllPass {
public:
    void setBuffer(float* buffer, int32_t length) noexcept;
    void clear() noexcept;
    void setFeedback(float feedback) noexcept { m_feedback = feedback; }

    /// `in` and `out` may be the same memory.
    void processBlock(const float* in, float* out, int32_t frames) noexcept;

private:
    float m_feedback = 0.0f;
    float* m_buffer = nullptr;
    int32_t m_length = 0;
    int32_t m_position = 0;
};
