#pragma once

#include <algorithm>
#include <array>

#include "dsp/envelopes/Glide.h"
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
};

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
    /// What is playing glides to a new mixture with this time constant.
    explicit ThreeBands(float seconds = 0.008f) noexcept
        : m_glides{seconds, seconds, seconds, seconds, seconds} {}

    void set(const BandMix& mix) noexcept;
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int frames) noexcept;
    void clear() noexcept;

private:
    /// The gains of the input and of the two low-passes, then the coefficients of these.
    std::array<float, 5> m_weights = {};
    std::array<Glide, 5> m_glides;  // towards them
    float m_lower = 0.0f;           // the last output of each low-pass
    float m_upper = 0.0f;
};
