/*
 * Turns a guitar into a wah by sweeping a filter along the path of a WahPedal. The pedal gives one
 * position for each sample, and sweep() takes such positions together with resonances for one
 * choice of type and voice. The pedal's glided position is also what the meter reads.
 */
#pragma once

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/fades/Crossfade.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/SweptFilter.h"
#include "effects/eq/wahs/WahPedal.h"
#include "effects/frame/MeteredFx.h"

/// A wah in three types and six voices, moved by a foot, an LFO or the playing.
class FxWahHD final : public MeteredFx<1> {
public:
    FxWahHD();
    void onSampleRateChanged() override;
    void reset() override;
    // An index that has() refuses gives -1 here and "empty" as its text, without reaching the base
    // class.
    float getParameter(int32_t index) override {
        return has(index) ? MeteredFx::getParameter(index) : -1.0f;
    }
    using MeteredFx::getParameterText;
    std::wstring getParameterText(int32_t index) override {
        return has(index) ? MeteredFx::getParameterText(index) : L"empty";
    }
    std::span<const MeterRow> meterRows() const override;

private:
    struct Choice {
        int type = 0;
        int voice = 0;

        // Compares both members, so a change of voice within one type also counts as a different
        // choice.
        bool operator==(const Choice&) const = default;
    };

    /// Where the pedal is, from 0 to 1, whoever moves it.
    float reading(int32_t) noexcept override { return m_pedal.position(); }
    void apply(int param, float value) override;
    void setResonance(float knob) noexcept;
    void run(std::span<float> block) noexcept override;
    // WahPedal::follow() takes at most SweptFilter::kLongest samples, so a span passed on to it
    // whole mustn't be longer.
    void runPart(std::span<float> sound) noexcept;
    void sweep(Choice chosen, SweptFilter& filter, std::span<float> sound, const float* positions,
               const float* resonances) noexcept;
    void boost(std::span<float> sound) noexcept;

    Choice m_chosen;
    Glide m_resonance;
    WahPedal m_pedal;
    Crossfade<Choice, SweptFilter> m_filter;
    AudioNonLinearCurve m_tube;
    FiltOnePole m_beforeTube;
    FiltOnePole m_behindTube;
    FiltBiquad m_low, m_high;
    std::array<FiltBiquad, 6> m_peaks;  // of the voices
    Glide m_boostGain, m_level;
    MixGlide m_boost, m_mix;
};
