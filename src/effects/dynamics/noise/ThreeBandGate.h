#pragma once

#include <array>

#include "dsp/fades/Crossfade.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/frame/TableFx.h"

/// Highs, middle and lows, in this order.
using GateBands = std::array<float, 3>;

struct GateSettings {
    GateBands thresholds;  // amplitudes
    GateBands opening;     // shares of the way that a band goes in a sample
    GateBands closing;
    float floor = 0.0f;   // the gain of a closed band
    bool isDull = false;  // a low-pass at the upper crossover follows the gate
};

struct GateDesign {
    using Knobs = std::array<float, 4>;  // from 0 to 1, whatever a preset says
    enum Key { SideChain, OwnInput };
    enum Crossovers { OnePole, Biquad };

    std::span<const ParamRow> controls;
    float upperHz;  // where the bands meet
    float lowerHz;
    GateSettings (*settings)(const Knobs& knobs);
    Key key;                          // what it listens to
    Crossovers crossovers = OnePole;  // of the sound; those of the key are always gentle
};

/// Opens and closes each band on its own, as its key has sound there. The side chain is the clean
/// guitar at the start of the chain; where there is none, a gate listens to its own input.
class ThreeBandGate final : public TableFx {
public:
    explicit ThreeBandGate(const GateDesign& design);
    void onSampleRateChanged() override;

    using TableFx::process;
    void process(const ProcessParam& param) override;

    /// Vector lanes: highs, middle, lows, and one that stays 0.
    using Bands [[gnu::vector_size(16)]] = float;
    struct State {
        Bands lowPasses{};  // coefficients of one-poles at the upper edge of each band
        Bands key{};        // their last outputs
        Bands sound{};
        Bands open{};  // gains
    };

private:
    static constexpr std::size_t kChunk = 256;

    void apply(int, float) override;
    void gate(std::span<float> sound, const float* key) noexcept;

    const GateDesign& m_design;
    GateSettings m_settings{};
    State m_state;
    FiltBiquad m_steepUpper, m_steepLower;
    Crossfade<bool, FiltOnePole> m_dull;
};
