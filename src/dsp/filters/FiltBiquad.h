#pragma once

#include <cstdint>

#include "dsp/LibCommon.h"
#include "dsp/filters/BiquadLanes.h"
#include "dsp/filters/biquadDesign.h"

/// A biquad, the second-order IIR filter. New, it passes its input. A design for the current rate
/// changes the response only; whoever holds the filter designs it again when the rate changes.
///
/// Whole blocks (process) and single samples (processSample, processPrecise) remember the sound
/// apart from each other: a filter is used in one of the two ways.
class FiltBiquad : public LibCommon {
public:
    // What the arguments mean: see biquadDesign.h.
    void designPeaking(float gainDb, float freqHz, float q) noexcept;
    void designLowPass(float gainDb, float freqHz, float q) noexcept;
    void designHighPass(float gainDb, float freqHz, float q) noexcept;
    void designBandPass(float gainDb, float freqHz, float q) noexcept;
    void designLowShelf(float gainDb, float freqHz, float slope) noexcept;
    void designHighShelf(float gainDb, float freqHz, float slope) noexcept;
    void designFirstOrderShelf(double dcGain, double nyquistGain, double freqHz) noexcept;
    void setCoefficients(double b0, double b1, double b2, double a1, double a2) noexcept {
        setCoefficients({b0, b1, b2, a1, a2});
    }
    void setCoefficients(const BiquadCoefficients& c) noexcept {
        if (c == m_c) return;
        m_c = c;
        m_isNew = true;
        m_lanesFit = false;
    }
    const BiquadCoefficients& coefficients() const noexcept { return m_c; }
    /// As new: it passes its input and remembers nothing.
    void resetToUnity() noexcept { *this = {}; }

    /// Whole blocks; far cheaper than single samples. What is playing glides to a new design.
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;

    float processSample(float sample) noexcept {
        const double x = sample;
        const float y = static_cast<float>(m_s1 + m_c.b0 * x);
        m_s1 = m_s2 + m_c.b1 * x - m_c.a1 * static_cast<double>(y);
        m_s2 = m_c.b2 * x - m_c.a2 * static_cast<double>(y);
        return y;
    }
    /// Blocks that go on from processSample and the other way round.
    void processPrecise(const float* in, float* out, int32_t frames) noexcept;
    void clear() noexcept {
        m_s1 = m_s2 = 0.0;
        m_ringing = {};
        m_heard = {};
        m_toGlide = 0;
        m_startsAfresh = false;
        m_isNew = true;
        m_wasHeard = false;
    }

private:
    static constexpr int32_t kGlide = 256;  // frames: 6 ms

    void startGlide() noexcept;
    void run(const float* in, float* out, int32_t frames) noexcept;
    void glide(const float* in, float* out, int32_t frames) noexcept;
    void fade(const float* in, float* out, int32_t frames) noexcept;

    /// Set up when a block needs them: whoever designs for every sample doesn't.
    const BiquadLanes& lanes() noexcept {
        if (!m_lanesFit) m_lanes.set(m_c);
        m_lanesFit = true;
        return m_lanes;
    }

    BiquadCoefficients m_c;
    double m_s1 = 0.0;
    double m_s2 = 0.0;
    BiquadLanes m_lanes;
    bool m_lanesFit = true;
    BiquadLanes::Ringing m_ringing;
    /// The last two samples in and out: the state of the direct form, for single samples.
    struct Heard {
        double x1 = 0.0, x2 = 0.0, y1 = 0.0, y2 = 0.0;

        double next(const BiquadCoefficients& c, double x) noexcept;
        BiquadLanes::Ringing ringing(const BiquadCoefficients& c) const noexcept;
    };
    Heard m_heard;
    bool m_wasHeard = false;
    bool m_isNew = false;      // the design: process hasn't seen it yet
    BiquadCoefficients m_now;  // on the way to a new design
    int32_t m_toGlide = 0;     // frames
    bool m_startsAfresh = false;
    BiquadCoefficients m_next;  // of one that does, and what it heard
    Heard m_heardByNext;
};
