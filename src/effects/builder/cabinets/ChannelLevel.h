#pragma once

#include <span>
#include <string>

#include "dsp/envelopes/OnePoleGlide.h"

/// The fader of a mixer: coarse below, fine above -15 dB, silent at 0.
class ChannelLevel {
public:
    static float gainAt(float knob) noexcept;
    /// "%1.1f dB", or "-Inf dB" at 0.
    static std::wstring textAt(float knob);

    void setSampleRate(float rate) noexcept { m_gain.setTime(0.01f, rate); }
    void setKnob(float knob) noexcept {
        m_level = gainAt(knob);
        aim();
    }
    void setMuted(bool muted) noexcept {
        m_muted = muted;
        aim();
    }
    bool isSilent() const noexcept { return m_gain.target() == 0.0f && m_gain.value() < 1e-5f; }
    void process(std::span<float> block) noexcept {
        m_gain.scale(block.data(), block.data(), static_cast<int32_t>(block.size()));
    }

private:
    void aim() noexcept { m_gain.setTarget(m_muted ? 0.0f : m_level); }

    float m_level = 0.0f;
    bool m_muted = false;
    OnePoleGlide m_gain;
};
