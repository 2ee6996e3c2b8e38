/*
 * Declares a table effect with a single gliding gain as its own state.
 */
#pragma once

#include "dsp/Glide.h"
#include "dsp/TableFx.h"

/// A volume pedal.
class FxVolume final : public TableFx {
public:
    FxVolume();

private:
    void apply(int, float value) override;
    void run(std::span<float> block) noexcept override;

    Glide m_gain;
};
