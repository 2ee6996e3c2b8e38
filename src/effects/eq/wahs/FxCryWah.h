/*
 * Declares a pedal wah whose gliding frequency and Q feed one swept filter, which is cleared when
 * the sample rate changes.
 */
#pragma once

#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/SweptFilter.h"
#include "effects/frame/TableFx.h"

/// A wah pedal: one peak under the foot.
class FxCryWah final : public TableFx {
public:
    FxCryWah();
    void onSampleRateChanged() override { m_filter.clear(); }

private:
    void apply(int, float value) override;
    void run(std::span<float> block) noexcept override;

    Glide m_hz, m_q;
    MixGlide m_mix;
    SweptFilter m_filter;
};
