#pragma once

#include <span>
#include <string>

#include "dsp/envelopes/Glide.h"

/// The fader of a mixer: coarse below, fine above -15 dB, silent at 0.
class ChannelLevel {
public:
    static float gainAt(float knob) noexcept;
    /// "%1.1f dB", or "-Inf dB" at 0.
    static std::wstring textAt(float knob);

    void setKnob(float knob) noexcept {
        m_level = gainAt(knob);
        aim();
    }
    void setMuted(bool muted) noexcept {
        m_muted = muted;
        aim();
    }
    bool isSilent() noexcept { return m_gain.isSilent(); }
    void process(std::span<float> block) noexcept { m_gain.scale(block); }

private:
    void aim() noexcept { m_gain.set(m_muted ? 0.0f : m_level); }

    float m_level = 0.0f;
    bool m_muted = false;
    Glide m_gain{0.01f};
};
