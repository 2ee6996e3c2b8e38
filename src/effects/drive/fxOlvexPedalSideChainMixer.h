#pragma once

#include "dsp/envelopes/OnePoleGlide.h"
#include "effects/frame/TableFx.h"

/// A stage of a built pedal that mixes in its side chain, which is the pedal's own input. Without
/// a side chain it passes its input.
class fxOlvexPedalSideChainMixer final : public TableFx {
public:
    fxOlvexPedalSideChainMixer();

    using TableFx::process;
    void process(const ProcessParam& param) override;

private:
    void apply(int param, float value) override;
    void mix(std::span<float> sound, const float* sideChain) noexcept;

    OnePoleGlide m_inputGain;
    OnePoleGlide m_sideChainGain;
    bool m_wasHeard = false;
};
