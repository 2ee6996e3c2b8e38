#pragma once

#include "dsp/envelopes/Glide.h"
#include "effects/frame/TableFx.h"

/// A volume pedal.
class FxVolume final : public TableFx {
public:
    FxVolume();

private:
    void apply(int, float value) override;
    void run(std::span<float> block) noexcept override;

    Glide m_gain;
};
