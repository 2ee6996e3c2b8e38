/*
 * Bends each sample by the mean of a clipping curve over the way between two inputs. Each function
 * splits the way where its curve changes, at 0 or at a knee or limit, takes the mean of each piece
 * and weighs it by the piece's share of the way. The two functions with a bias also subtract the
 * curve's value there, so that silence comes out as 0.
 */
#include "dsp/amp/clippers.h"

#include <algorithm>
#include <cmath>

#include "dsp/amp/means.h"
#include "dsp/math/hotLoop.h"

namespace {

/// The mean of 1 - 1 / (1 + x + x^2) from a to b, neither below 0.
inline float roundMean(float a, float b) noexcept {
    const float middle = 0.5f * (a + b), rise = middle + middle * middle;
    const bool isShort = std::abs(b - a) < 1e-3f;  // then the value in the middle has more digits
    // Completing the square gives 1 + x + x^2 = (x + 0.5)^2 + 0.75, hence the shifted ends. On a
    // short way the value in the middle stands in: at 1, rise is 2 and the result 2/3.
    return isShort ? rise / (1.0f + rise)
                   : 1.0f - (4.0f / 3.0f) * hillMean(a + 0.5f, b + 0.5f, 0.75f);
}

/// A clipper with a curve for each half of the wave. They meet at 0.
struct Halves {
    float low, high;
    SmoothMean below, above;
    float shift = 0.0f;  // of the upper one
    // Members are initialised in the order they are declared, so these must stay below the curves,
    // the limits and shift.
    float atLow = below(low, low), atHigh = above(high, high) - shift;

    float operator()(float from, float to) const noexcept {
        const Way lower(from, to, low, 0.0f), upper(from, to, 0.0f, high);
        const float down = below(lower.a, lower.b), up = above(upper.a, upper.b) - shift;
        const bool isUp = to >= 0.0f;
        const float here = isUp ? up : down, there = isUp ? down : up;
        // The share of the way in the half that `to` is not in, without what lies beyond its
        // limit. From -0.1 to 0.3 it is 0.25, so the result is a quarter `down` and three quarters
        // `up`.
        const float shareThere = isUp ? upper.below - lower.below : lower.above - upper.above;
        return here + shareThere * (there - here) + lower.below * (atLow - here) +
               upper.above * (atHigh - here);
    }
};

// At 0 the lower curve gives about 0.0148 and the upper 0.0252; the shift, the last number, takes
// off the difference, so the halves meet.
const Halves kTransistors{-0.384f,
                          0.32f,
                          {0.0019958173, 0.13065125, 0.014036515, 0.13508347, 0.2027096, 1.0},
                          {0.00053892646, 0.010609055, 0.16036814, 0.021353107, -0.064329445, 1.0},
                          0.010464087f};
// Both curves have 0 as their first coefficient and pass through 0, so they need no shift.
const Halves kGermanium{-0.0297f,
                        0.03f,
                        {0.0, 0.0013227719, -0.00038257623, 0.00088650425, 0.006007706, 1.0},
                        {0.0, 0.001954424, -0.0047656572, 0.001343147, -0.0048186826, 1.0}};
const DiodeMean kDiodes({0.0f, 0.5f, -0.14147711f, 0.0011872788f, 0.2602066f, -0.0825595f}, 1.0f);

}  // namespace

HOT_LOOP void clipRound(const float* from, const float* to, float* out, int32_t frames, float top,
                        float bottom) noexcept {
    // Both ceilings are given as positive sizes and must not be 0: with bottom 2, an input of -0.5
    // becomes the share 0.25.
    const float perTop = 1.0f / top, perBottom = -1.0f / bottom;
    for (int32_t i = 0; i < frames; ++i) {
        const bool wasUp = from[i] >= 0.0f, isUp = to[i] >= 0.0f;
        const float a = heldWithin(from[i] * (wasUp ? perTop : perBottom), 0.0f, 1e6f);
        const float b = heldWithin(to[i] * (isUp ? perTop : perBottom), 0.0f, 1e6f);
        const float before = wasUp ? top : bottom, now = isUp ? top : bottom;
        const bool crosses = wasUp != isUp;
        const float since0 = now * roundMean(crosses ? 0.0f : a, b);
        const float until0 = before * roundMean(a, 0.0f);
        const float wayNow = now * b, wayBefore = before * a;
        const float way = std::max(wayNow + wayBefore, Way::kLeast);
        // When the way crosses 0, its two pieces pull in opposite directions, each weighted by its
        // length: from -1 to 1 with equal ceilings they cancel to 0. kLeast keeps the divisor
        // above 0 on tiny ways.
        const float mean = crosses ? (since0 * wayNow - until0 * wayBefore) / way : since0;
        out[i] = isUp ? mean : -mean;
    }
}

HOT_LOOP void clipByTransistors(const float* from, const float* to, float* out,
                                int32_t frames) noexcept {
    const Halves curve = kTransistors;
    for (int32_t i = 0; i < frames; ++i) out[i] = curve(from[i], to[i]);
}

HOT_LOOP void clipByDiodes(const float* from, const float* to, float* out, int32_t frames,
                           float bias) noexcept {
    const DiodeMean curve = kDiodes;
    const float rest = curve(bias, bias);
    for (int32_t i = 0; i < frames; ++i) out[i] = curve(from[i] + bias, to[i] + bias) - rest;
}

HOT_LOOP void clipByGermanium(const float* from, const float* to, float* out, int32_t frames,
                              float bias) noexcept {
    const Halves curve = kGermanium;
    const float rest = curve(bias, bias);
    for (int32_t i = 0; i < frames; ++i) out[i] = curve(from[i] + bias, to[i] + bias) - rest;
}

HOT_LOOP void clipAtKnee(const float* from, const float* to, float* out, int32_t frames) noexcept {
    constexpr float kKnee = 0.9f, kSteepness = 5.0f, kSlope = 0.70794576f;
    for (int32_t i = 0; i < frames; ++i) {
        const Way way(from[i], to[i], -kKnee, kKnee);
        const float straight = way.mean(0.5f * (way.a + way.b), -kKnee, kKnee);
        // Beyond the knee it is kSlope / kSteepness * (1 - 1 / (1 + kSteepness * over)).
        const float a = 1.0f + kSteepness * heldWithin(std::abs(from[i] - way.a), 0.0f, Way::kFar);
        const float b = 1.0f + kSteepness * heldWithin(std::abs(to[i] - way.b), 0.0f, Way::kFar);
        const float perMiddle = 2.0f / (a + b);
        const float bent = 1.0f - perMiddle - perMiddle * reciprocalExcess(a, b);
        const float sides = way.a > 0.0f ? 1.0f : -1.0f;
        // If the held ends are equal, the whole way lies beyond one knee and the sign tells which,
        // or both ends are the same point inside, where bent is 0 and the sign does not matter.
        const float share = way.a == way.b ? sides : way.above - way.below;
        out[i] = straight + kSlope / kSteepness * bent * share;
    }
}
