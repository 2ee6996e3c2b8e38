#pragma once

#include <cstdint>

#include "dsp/envelopes/OnePoleGlide.h"

/// An LFO, the low-frequency oscillator behind modulation effects. Rate, depth and phase glide to
/// what was asked for. At a rate of 0 it stands still.
class Lfo {
public:
    enum Waveform : int32_t {
        Triangle,  // rises for the duty's share of the period
        Sine,
        Pulse,         // edges of 1 ms
        RoundedPulse,  // the same, slower beyond 0.8
        SawUp,
        SawDown,
        Cosine,
        SoftPulse,   // edges of 70 ms
        SoftPulse2,  // the same
        WaveformCount,
    };

    explicit Lfo(float sampleRate = 44100.0f) noexcept { setSampleRate(sampleRate); }

    /// A sine of rate and depth 0, at the start of its period. The sample rate stays.
    void initialize() noexcept { *this = Lfo(m_sampleRate); }
    void setSampleRate(float rate) noexcept;
    /// Of processSine.
    void setSmoothingTime(float ms) noexcept;

    /// A code that there isn't gives a triangle.
    void setWaveform(int32_t code) noexcept;
    static const wchar_t* getWaveformName(int32_t code) noexcept;
    const wchar_t* getWaveformName() const noexcept { return getWaveformName(m_waveform); }

    void setRate(float hz) noexcept { m_rate.set(hz > 0.0f ? hz : 0.0f); }
    void setDepth(float depth) noexcept { m_depth.set(depth); }
    void setPhaseOffset(float radians) noexcept;
    /// How far the right channel is ahead of the left.
    void setStereoOffset(float periods) noexcept { m_offset.set(periods); }
    /// Sets the duty cycle: a knob from 0 to 1 becomes 20 to 80 % of the period.
    void setDuty(float knob) noexcept;
    /// Back to the start of the period; rate and depth rise from 0 again.
    void resetPhase() noexcept;

    /// The present value, after one step of the glides. The time moves with advance().
    float value() noexcept;
    void advance() noexcept;
    void process(float* out, int32_t frames) noexcept;
    /// A sine, or a cosine if that is the waveform, from -1 to 1 whatever the depth.
    void processSine(float* out, int32_t frames) noexcept;
    void processStereo(float* left, float* right, int32_t frames) noexcept;

private:
    /// Where the parts of the period end, in samples, for one rate.
    struct Period {
        float rate = -1.0f;
        int32_t length = 0;
        int32_t turn = 0;
        float rise = 0.0f;  // of a triangle, per sample
        float fall = 0.0f;
    };

    void setShares(float ofRate, float ofDepth) noexcept;
    bool isRound() const noexcept { return m_waveform == Sine || m_waveform == Cosine; }
    float turnsAt(int32_t n, float phase) const noexcept;
    float next() noexcept;
    void followRate(float rate) noexcept;
    void lead() noexcept;
    float duty() const noexcept;
    float shapeAt(int32_t n, float phase, float& pulse) noexcept;
    float pulseAt(int32_t n, float& pulse) const noexcept;

    int32_t m_waveform = Sine;
    int32_t m_left = 0;  // samples since the start of the period
    int32_t m_right = 0;
    OnePoleGlide m_rate;
    OnePoleGlide m_depth;
    OnePoleGlide m_phase;   // in turns
    OnePoleGlide m_offset;  // in periods
    float m_sampleRate = 44100.0f;
    float m_duty = 0.5f;
    float m_leftPulse = 0.0f;
    float m_rightPulse = 0.0f;
    float m_fastEdge = 0.0f;  // per sample
    float m_slowEdge = 0.0f;
    float m_smoothingMs = 22.0f;
    float m_smoothing = 0.0f;
    Period m_period;
};
