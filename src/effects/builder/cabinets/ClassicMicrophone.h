#pragma once

#include <span>

#include "dsp/cabinets/MicSim.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltBiquad.h"

/// One microphone before a speaker, as the older cabinet stages have it: its place makes it bright,
/// and off the axis it loses its highs.
class ClassicMicrophone {
public:
    /// For the current rate; set everything else again.
    void onSampleRateChanged() noexcept;

    void setType(float value) noexcept {
        m_microphone.setMicType(value != 0.0f ? MicSim::C414B : MicSim::SM57);
    }
    void setLevel(float knob) noexcept;
    void setPlace(float x, float y) noexcept;
    void setOffAxis(float knob) noexcept;

    void process(std::span<float> block) noexcept;
    /// The level alone, where there is no cabinet to stand before.
    void processWithout(std::span<float> block) noexcept;

private:
    void processPart(std::span<float> block) noexcept;

    MicSim m_microphone;
    FiltBiquad m_offAxis;
    FiltBiquad m_high;
    FiltBiquad m_low;
    Glide m_level{0.01f};
    Glide m_onAxis{0.01f};  // share of the sound that keeps its highs
};
