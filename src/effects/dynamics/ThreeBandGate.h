#pragma once

#include <array>

#include "dsp/filters/FiltOnePole.h"
#include "effects/frame/TableFx.h"

/// Highs, middle and lows, in this order.
using GateBands = std::array<float, 3>;

struct GateSettings {
    GateBands thresholds;  // amplitudes
    GateBands opening;     // shares of the way that a band goes in a sample
    GateBands closing;
};

struct GateDesign {
    std::span<const ParamRow> controls;
    float upperHz;  // where the bands meet
    float lowerHz;
    GateSettings (*settings)(float threshold, float speed);  // knobs from 0 to 1
};

/// Opens and closes each band on its own, as the clean guitar at the start of the chain has sound
/// there. Without that signal the gate listens to its own input.
class ThreeBandGate final : public TableFx {
public:
    explicit ThreeBandGate(const GateDesign& design);
    void onSampleRateChanged() override;

    using TableFx::process;
    void process(const ProcessParam& param) override;

private:
    static constexpr std::size_t kChunk = 256;
    using Chunk = std::array<float, kChunk>;

    /// What lies below the two places where the bands meet.
    struct Split {
        void process(std::span<const float> sound) noexcept;
        FiltOnePole upperFilter, lowerFilter;
        Chunk upper, lower;
    };

    void apply(int, float) override;
    void gate(std::span<float> sound, const float* key) noexcept;

    const GateDesign& m_design;
    GateSettings m_settings{};
    GateBands m_open{};  // gains
    Split m_key;
    Split m_sound;
};
