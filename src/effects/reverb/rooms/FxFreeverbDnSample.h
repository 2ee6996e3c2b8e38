#pragma once

#include <array>

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/FilterChain.h"
#include "effects/frame/TableFx.h"
#include "effects/reverb/tanks/EarlyReflections.h"
#include "effects/reverb/tanks/RevmodelDnSample.h"

/// The reverb of user-built amplifiers: nine rooms, plates and halls at half the rate, which saves
/// half the work. It hears the left channel and gives both the same.
class FxFreeverbDnSample final : public StereoFx {
public:
    FxFreeverbDnSample();

    std::wstring getParameterText(int32_t index) override {
        return has(index) ? TableFx::getParameterText(index) : L" ";
    }
    void onSampleRateChanged() override;
    void reset() override;

private:
    static constexpr std::size_t kChunk = 128;
    using Chunk = std::array<float, kChunk>;

    void apply(int param, float value) override;
    void run(std::span<float> left, std::span<float> right) noexcept override;

    void loadRoom(int32_t type);
    void setDamping(float knob) noexcept;
    void setMix(float knob) noexcept;
    void setSize(float knob) noexcept;
    /// For filters that run at the reduced rate.
    float reduced(float hz) const noexcept { return hz * static_cast<float>(m_factor); }
    void design(FiltBiquad& filter, const FilterRow& row) const noexcept;
    void playChunk(std::span<float> block) noexcept;
    int32_t pick(std::span<const float> block, Chunk& reduced) const noexcept;
    void reverberate(Chunk& sound, int32_t frames) noexcept;
    void spread(const Chunk& reduced, std::span<float> out) noexcept;

    int32_t m_type = 0;
    int32_t m_factor = 2;
    int32_t m_phase = 0;  // frames until the next reduced one
    float m_last = 0.0f;  // the newest reduced sample
    EarlyReflections m_reflections;
    RevmodelDnSample m_model;
    FiltBiquad m_antiAlias, m_antiImage;
    FiltBiquad m_reflectionShelf, m_reverbShelf, m_highCut, m_lowCut;
    FiltOnePole m_dcBlock;
    Glide m_reflectionGain, m_reverbGain, m_level, m_overall, m_wet;
};
