#pragma once

#include "dsp/delay/FixedDelays.h"
#include "dsp/math/lanes.h"

/// The late part of a reverb: twelve lines whose sounds are mixed into each other again and again.
/// A filter in each makes low and high frequencies die away in their own time.
class FdnLate {
public:
    static constexpr std::size_t kLines = 12;

    struct Decay {
        double lowSeconds, highSeconds;  // until 60 dB are gone
        double crossoverHz;
    };

    /// Main thread: the lengths for the current rate. Clears.
    void tune();
    void clear() noexcept;
    /// What is ringing glides to it.
    void setDecay(const Decay& decay) noexcept;

    /// `out` may be the same memory as `in`.
    void process(const float* in, float* out, int32_t frames) noexcept;

private:
    /// y = b0*x + b1*x1 + pole*y1
    struct Coefficients {
        float b0 = 1.0f, b1 = 0.0f, pole = 0.0f;
    };

    void glide(int32_t frames) noexcept;

    std::array<int32_t, kLines> m_delays = {};
    FixedDelays<kLines> m_lines;
    std::array<FirstOrderLanes, kLines> m_filters;
    std::array<Coefficients, kLines> m_now, m_targets;  // of the filters
    int32_t m_toGlide = 0;                              // frames
    bool m_isRinging = false;
};
