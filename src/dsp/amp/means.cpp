/*
 * Splits the curve's quotient into partial fractions once, so that `between` can take each mean
 * from a logarithm and an arc ratio.
 */
#include "dsp/amp/means.h"

DiodeMean::DiodeMean(const SymmetricRational& curve, float highest) noexcept
    : m_curve(curve), m_highest(highest), m_atHighest(curve(highest)) {
    const auto [c0, c1, c2, d0, d1, d2] = curve.numbers();
    const auto shareAt = [=](double root) {
        return static_cast<float>((c0 + root * (c1 + root * c2)) / (d1 + 2.0 * root * d2));
    };
    const double side = std::sqrt(std::max(0.0, d1 * d1 - 4.0 * d0 * d2));
    // Adding d1 and side keeps the digits when d1 is positive, and still works when d2 is 0.
    const double nearRoot = -2.0 * d0 / (d1 + side);
    m_nearRoot = static_cast<float>(-nearRoot);
    m_nearShare = shareAt(nearRoot);
    if (d2 == 0.0) return;
    const double farRoot = -0.5 * (d1 + side) / d2;
    m_farRoot = static_cast<float>(farRoot);
    m_farShare = shareAt(farRoot);
}
