#pragma once

/// Power supply sag. The supply of a tube amplifier gives way under load, like a compressor on the
/// peaks.
class PowerSupply {
public:
    /// Again after a change of rate.
    void setParameters(float attackSeconds, float releaseSeconds, float threshold,
                       float ratio) noexcept;
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept;
    void clear() noexcept { m_envelope = 0.0f; }

private:
    float m_attack = 0.0f;
    float m_release = 0.0f;
    float m_threshold = 1.0f;
    float m_k = 0.0f;
    float m_norm = 1.0f;
    float m_envelope = 0.0f;
};
