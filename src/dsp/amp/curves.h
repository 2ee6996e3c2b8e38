#pragma once

#include <array>

/// Waveshaping curves: what a stage without memory does to a sample. Pure functions, written so
/// that a loop over them fits into vectors.

/// Clamps `x` to the range; what isn't a number becomes `low`.
constexpr float heldWithin(float x, float low, float high) noexcept {
    const float raised = x > low ? x : low;
    return raised < high ? raised : high;
}

/// c[0] + c[1]*t + ... + c[4]*t^4
constexpr float quartic(const float (&c)[5], float t) noexcept {
    const float t2 = t * t;
    return (c[0] + c[1] * t + c[2] * t2) + (c[3] * t2 * t + c[4] * (t2 * t2));
}

/// A symmetric rational waveshaper, a quotient of two parabolas over the magnitude: diode pairs and
/// the like. Such a quotient has a pole where its denominator reaches 0; the magnitude is held well
/// before, so that no input, however hot, comes out as infinity.
class SymmetricRational {
public:
    constexpr SymmetricRational() = default;
    SymmetricRational(float c0, float c1, float c2, float d0, float d1, float d2) noexcept;

    constexpr float operator()(float x) const noexcept {
        const float magnitude = x < 0.0f ? -x : x;
        const float a = magnitude < m_highest ? magnitude : m_highest;
        const float y = (m_c0 + m_c1 * a + m_c2 * a * a) / (m_d0 + m_d1 * a + m_d2 * a * a);
        return x >= 0.0f ? y : -y;
    }
    /// Where the magnitude is held.
    constexpr float highest() const noexcept { return m_highest; }
    /// c0 to c2, then d0 to d2.
    constexpr std::array<double, 6> numbers() const noexcept {
        return {m_c0, m_c1, m_c2, m_d0, m_d1, m_d2};
    }
    bool operator==(const SymmetricRational&) const = default;

private:
    float m_c0 = 0.0f, m_c1 = 0.0f, m_c2 = 0.0f;
    float m_d0 = 1.0f, m_d1 = 0.0f, m_d2 = 0.0f;
    float m_highest = 1e9f;  // its square is still finite
};
