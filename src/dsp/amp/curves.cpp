#include "dsp/amp/curves.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

/// The first place above 0 where d0 + d1*a + d2*a^2 is 0, or infinity.
double firstRoot(double d0, double d1, double d2) noexcept {
    constexpr double never = std::numeric_limits<double>::infinity();
    const auto ahead = [](double root) { return root > 0.0 ? root : never; };
    if (d2 == 0.0) return d1 == 0.0 ? never : ahead(-d0 / d1);
    const double discriminant = d1 * d1 - 4.0 * d2 * d0;
    if (discriminant < 0.0) return never;
    const double root = std::sqrt(discriminant);
    return std::min(ahead((-d1 - root) / (2.0 * d2)), ahead((-d1 + root) / (2.0 * d2)));
}

}  // namespace

SymmetricRational::SymmetricRational(float c0, float c1, float c2, float d0, float d1,
                                     float d2) noexcept
    : m_c0(c0), m_c1(c1), m_c2(c2), m_d0(d0), m_d1(d1), m_d2(d2) {
    // At this share of the way to the pole the diode pair has left its documented range by a fifth.
    constexpr double safeShare = 0.79;
    m_highest = static_cast<float>(std::min(1e9, safeShare * firstRoot(d0, d1, d2)));
}
