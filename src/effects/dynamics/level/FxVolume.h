/*
 * Declares an effect with one gain that glides to where its control points.
 */
#pragma once

#include "dsp/envelopes/OnePoleGlide.h"
#include "effects/frame/TableFx.h"

/// A volume pedal.
class FxVolume final : public TableFx {
public:
    FxVolume();

private:
    void apply(int, float value) override;
    void run(std::span<float> block) noexcept override;

    OnePoleGlide m_gain;
};
