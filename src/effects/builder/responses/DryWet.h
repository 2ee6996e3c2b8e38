#pragma once

#include <span>

#include "dsp/envelopes/OnePoleGlide.h"

/// Mixes a sound with what it was before. Both gains glide.
class DryWet {
public:
    DryWet() {
        for (OnePoleGlide* glide : {&m_wet, &m_dry}) glide->setShare(0.005f);
    }
    void set(float wetShare, float gain) noexcept {
        m_wet.setTarget(wetShare * gain);
        m_dry.setTarget((1.0f - wetShare) * gain);
    }
    /// Goes on from the sound as it was before.
    void startDry() noexcept {
        m_wet.setValue(0.0f);
        m_dry.setValue(1.0f);
    }
    void arrive() noexcept {
        for (OnePoleGlide* glide : {&m_wet, &m_dry}) glide->jumpTo(glide->target());
    }
    /// Uses `before` up.
    void mix(std::span<float> sound, std::span<float> before) noexcept {
        const auto frames = static_cast<int32_t>(sound.size());
        m_wet.scale(sound.data(), sound.data(), frames);
        m_dry.scale(before.data(), before.data(), frames);
        for (std::size_t i = 0; i < sound.size(); ++i) sound[i] += before[i];
    }

private:
    OnePoleGlide m_wet;
    OnePoleGlide m_dry;
};
