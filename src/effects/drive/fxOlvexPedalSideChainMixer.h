#pragma once

#include "dsp/envelopes/MixGlide.h"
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

    MixGlide m_mix;  // dry is the side chain
};
