#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <span>

#include "dsp/amp/curves.h"
#include "dsp/math/inParts.h"
#include "dsp/math/powers.h"

// Antiderivative antialiasing of the first order (Parker, Zavalishin, Le Bivic: DAFx-16): in place
// of its value, a curve gives its mean over the straight way from one sample to the next. A plain
// curve answers high notes with tones that nobody played. The mean is late by half a sample.
//
// The difference of two antiderivatives would lose its digits between samples that are nearly
// equal. So each mean is written in a form in which that difference has been divided out.

/// Hands blocks on together with the last sample before them.
class SampleBefore {
public:
    static constexpr std::size_t kChunk = 256;

    /// `loop(in, out, frames)` may read in[-1]; `out` is other memory, for up to kChunk frames.
    template <class Loop>
    void process(std::span<float> sound, Loop&& loop) noexcept {
        inParts<kChunk>(sound, [&](std::span<float> part) {
            std::array<float, kChunk + 1> line;
            line[0] = m_last;
            std::ranges::copy(part, line.begin() + 1);
            m_last = part.back();
            loop(line.data() + 1, part.data(), static_cast<int32_t>(part.size()));
        });
    }

private:
    float m_last = 0.0f;
};

/// The way from one sample to the next through a curve that is flat outside of two points.
struct Way {
    Way(float from, float to, float low, float high) noexcept
        : a(heldWithin(from, low, high)), b(heldWithin(to, low, high)) {
        const float first = heldWithin(from, -kFar, kFar), last = heldWithin(to, -kFar, kFar);
        const float step = last - first;
        const float perStep = 1.0f / (std::abs(step) < kLeast ? 1.0f : step);
        below = (std::min(last - low, 0.0f) - std::min(first - low, 0.0f)) * perStep;
        above = (std::max(last - high, 0.0f) - std::max(first - high, 0.0f)) * perStep;
    }
    /// From the mean between a and b, and the curve's values at the two points.
    constexpr float mean(float between, float atLow, float atHigh) const noexcept {
        return between + below * (atLow - between) + above * (atHigh - between);
    }

    static constexpr float kFar = 1e9f;
    static constexpr float kLeast = 1e-30f;  // what one can divide by
    float a, b;                              // both held between the points
    float below, above;                      // shares of the way
};

/// The mean of `quartic` from a to b.
constexpr float quarticMean(const float (&c)[5], float a, float b) noexcept {
    const float middle = 0.5f * (a + b), half = 0.5f * (b - a), half2 = half * half;
    const float bend =
        c[2] * (1.0f / 3.0f) + middle * (c[3] + 2.0f * c[4] * middle) + 0.2f * c[4] * half2;
    return quartic(c, middle) + half2 * bend;
}

/// atan(sqrt(q)) / sqrt(q), and for q below 0 atanh(sqrt(-q)) / sqrt(-q), which is the same
/// function: to within 3e-6, for q from -0.5 to 3.3.
constexpr float arcRatio(float q) noexcept {
    return (1.0f + q * (1.11725147f + q * (0.27182206f + q * 0.00740746f))) /
           (1.0f + q * (1.45057335f + q * (0.55535939f + q * 0.04536746f)));
}

/// The mean of 1 / (1 + x^2 / width2) from a to b.
inline float hillMean(float a, float b, float width2) noexcept {
    const float x = width2 + a * b, step2 = (b - a) * (b - a) * width2;
    const float perSide = 1.0f / (x + std::sqrt(x * x + step2));
    return 2.0f * width2 * perSide * arcRatio(step2 * perSide * perSide);
}

/// The mean of 1/x from a to b, both above 0, is 1 / middle times 1 and this much more.
constexpr float reciprocalExcess(float a, float b) noexcept {
    const float w = (b - a) / (b + a), w2 = w * w;
    const float near = w2 * (1.0f / 3.0f + w2 * (0.2f + w2 * (1.0f / 7.0f)));
    const float far = 0.34657359f * fastLog2(b / a) / w - 1.0f;
    return w2 < 0.03f ? near : far;
}

/// The mean of (c0 + c1 x + c2 x^2) / (d0 + d1 x + d2 x^2) from a to b. The denominator has no real
/// root: so the mean is made of an arc tangent and a logarithm.
class SmoothMean {
public:
    constexpr SmoothMean(double c0, double c1, double c2, double d0, double d1,
                         double d2) noexcept {
        // What the division leaves is a slope and a hill, both around the denominator's lowest
        // point.
        const double rest = c2 / d2, slope = (c1 - rest * d1) / d2;
        const double centre = -0.5 * d1 / d2, width2 = d0 / d2 - centre * centre;
        const double height = ((c0 - rest * d0) / d2 + slope * centre) / width2;
        m_centre = static_cast<float>(centre);
        m_width2 = static_cast<float>(width2);
        m_rest = static_cast<float>(rest);
        m_slope = static_cast<float>(slope);
        m_height = static_cast<float>(height);
    }
    float operator()(float a, float b) const noexcept {
        const float fromA = a - m_centre, fromB = b - m_centre, sum = fromA + fromB;
        const float perSum = 1.0f / (fromA * fromA + fromB * fromB + 2.0f * m_width2);
        const float w = (b - a) * sum * perSum;
        return m_rest + m_slope * sum * perSum * arcRatio(-w * w) +
               m_height * hillMean(fromA, fromB, m_width2);
    }

private:
    float m_centre = 0.0f, m_width2 = 1.0f;  // of the hill that 1 / denominator is
    float m_rest = 0.0f, m_slope = 0.0f, m_height = 0.0f;
};

/// The mean of a SymmetricRational between two samples. Its denominator has two real roots, one of
/// them below 0, or that one alone: so the mean is made of logarithms.
class DiodeMean {
public:
    DiodeMean() = default;
    explicit DiodeMean(const SymmetricRational& curve) noexcept
        : DiodeMean(curve, curve.highest()) {}
    /// The magnitude is held at `highest`.
    DiodeMean(const SymmetricRational& curve, float highest) noexcept;

    float operator()(float from, float to) const noexcept {
        const float a = heldWithin(from < 0.0f ? -from : from, 0.0f, Way::kFar);
        const float b = heldWithin(to < 0.0f ? -to : to, 0.0f, Way::kFar);
        const Way way(a, b, 0.0f, m_highest);
        const float mean = way.mean(between(way.a, way.b), 0.0f, m_atHighest);
        const bool crosses = (from < 0.0f) != (to < 0.0f);
        // The halves of the wave cancel in part.
        const float met = crosses ? mean * (b - a) / std::max(b + a, Way::kLeast) : mean;
        return to < 0.0f ? -met : met;
    }
    const SymmetricRational& curve() const noexcept { return m_curve; }
    bool operator==(const DiodeMean&) const = default;

private:
    /// What the way adds to the value in the middle is small between neighbours that are nearly
    /// equal: so what is quiet keeps all its digits.
    constexpr float between(float a, float b) const noexcept {
        const float middle = 0.5f * (a + b), far = 1.0f / (middle - m_farRoot);
        const float w = 0.5f * (b - a) * far;
        return m_curve(middle) +
               m_nearShare / (middle + m_nearRoot) *
                   reciprocalExcess(a + m_nearRoot, b + m_nearRoot) +
               m_farShare * far * (arcRatio(-w * w) - 1.0f);
    }

    SymmetricRational m_curve;
    float m_highest = 0.0f, m_atHighest = 0.0f;
    float m_nearRoot = 1.0f;  // lies below 0 by so much
    float m_farRoot = -Way::kFar;
    float m_nearShare = 0.0f, m_farShare = 0.0f;
};
