#pragma once

#include <algorithm>

#include "dsp/filters/FiltOnePole.h"

/// A row of a table for ThreeBands: the gain of each band, and where they meet.
struct BandPoint {
    float low;
    float middle;
    float high;
    float lowerHz;
    float upperHz;
};

/// A mixture of such rows at the current rate.
struct BandMix {
    void add(const BandPoint& point, float weight) noexcept {
        low += weight * point.low;
        middle += weight * point.middle;
        high += weight * point.high;
        lower += weight * FiltOnePole::lowPassCoefficient(point.lowerHz);
        upper += weight * FiltOnePole::lowPassCoefficient(point.upperHz);
    }

    float low = 0.0f;
    float middle = 0.0f;
    float high = 0.0f;
    float lower = 0.0f;  // coefficients of the low-passes
    float upper = 0.0f;

    bool operator==(const BandMix&) const = default;
};

/// Linear interpolation, `share` of the way from one mixture to another.
inline BandMix between(const BandMix& from, const BandMix& to, float share) noexcept {
    const auto part = [share](float a, float b) { return a + share * (b - a); };
    return {part(from.low, to.low), part(from.middle, to.middle), part(from.high, to.high),
            part(from.lower, to.lower), part(from.upper, to.upper)};
}

/// Where a knob stands between the points at 0, 1/4, 1/2, 3/4 and 1 of a table.
struct KnobPlace {
    explicit KnobPlace(float knob) noexcept {
        const float place = 4.0f * std::min(std::max(0.0f, knob), 1.0f);
        point = std::min(static_cast<int>(place), 3);
        m_beyond = place - static_cast<float>(point);
    }
    /// Of the point below (0) and the one above (1).
    float weight(int step) const noexcept { return step ? m_beyond : 1.0f - m_beyond; }

    int point;  // 0 to 3

private:
    float m_beyond;
};

/// A three-band equaliser with one-pole crossovers, which weighs lows, middle and highs. Three
/// gains of 1 give back the input, wherever the bands meet.
class ThreeBands {
public:
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames, const BandMix& mix) noexcept;
    /// On the way from one mixture to another, where it arrives with the last frame.
    void process(const float* in, float* out, int frames, const BandMix& from,
                 const BandMix& to) noexcept;

private:
    float m_lower = 0.0f;  // the last output of each low-pass
    float m_upper = 0.0f;
};
