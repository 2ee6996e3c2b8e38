#pragma once

#include "dsp/envelopes/Ramp.h"
#include "effects/frame/TableFx.h"

/// A table effect for one channel or two that updates its knobs and its LFO at control rate, once
/// in kStepFrames, wherever the blocks begin.
class SteppedFx : public TableFx {
public:
    void getChannelType(int32_t* type) final { *type = m_channels; }
    void reset() override { m_at = 0; }

    using TableFx::process;
    void process(const ProcessParam& param) override;

protected:
    SteppedFx(std::span<const ParamRow> rows, int channels) : TableFx(rows), m_channels(channels) {}

    /// Before each step: where do the ramps go?
    virtual void plan() noexcept = 0;
    /// The frames of a step from `at` on, in place. `right` is empty when there is one channel.
    virtual void play(std::span<float> left, std::span<float> right, int at) noexcept = 0;

private:
    int m_channels;
    int m_at = 0;
};
