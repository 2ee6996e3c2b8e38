#pragma once

#include "core/AutoBuffer.h"
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/fir/Convolver.h"
#include "effects/amps/AmpFx.h"

/// An acoustic guitar's amplifier: the body's answer beside two rows of filters in one of two
/// voicings.
class ampAcoustic : public AmpFx {
public:
    ampAcoustic();
    void onSampleRateChanged() override;

private:
    using Row = FilterChain<5>;

    void apply(int param, float value) override;
    void run(std::span<float> block) noexcept override;
    /// Adds what the filters make of the sound to the block.
    void add(Row& row, std::span<float> block) noexcept;

    Convolver m_body;
    Row m_first, m_second;
    KnobTaper m_master;
    FiltBiquad m_bass, m_middle, m_treble;
    AutoBuffer m_dry, m_filtered;
};
