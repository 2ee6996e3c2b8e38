#pragma once

#include <span>

#include "dsp/envelopes/OnePoleGlide.h"
#include "dsp/filters/FiltBiquad.h"

/// Who moves a wah: a foot, an LFO, or the playing itself.
class WahPedal {
public:
    enum Source { Foot, Wave, Touch };

    WahPedal() { m_position.setShare(0.001f); }

    void onSampleRateChanged() noexcept;
    void reset() noexcept;
    void setSource(Source source) noexcept { m_source = source; }
    void setFoot(float position) noexcept { m_foot = position; }
    void setWaveHz(float hz) noexcept { m_waveHz = hz; }
    void setSensitivity(float gain) noexcept { m_sensitivity = gain; }

    /// Writes where the pedal is at each sample, from 0 to 1. At most SweptFilter::kLongest.
    void follow(std::span<const float> guitar, float* positions) noexcept;
    float position() const noexcept { return m_position.value(); }

private:
    float wave() noexcept;
    float touch(float sample) noexcept;

    Source m_source = Foot;
    float m_foot = 0.0f;
    float m_waveHz = 1.0f;
    double m_turns = 0.0;  // of the wave
    float m_sensitivity = 1.0f;
    float m_attack = 0.0f;
    float m_release = 0.0f;
    float m_envelope = 0.0f;
    float m_sum = 0.0f;  // of the envelope over a millisecond
    int m_summed = 0;
    int m_window = 1;
    float m_heard = 0.0f;  // its mean over the last one
    FiltBiquad m_emphasis;
    OnePoleGlide m_position;
};
