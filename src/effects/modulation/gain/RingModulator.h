#pragma once

#include "dsp/envelopes/MixGlide.h"
#include "effects/modulation/UnitFx.h"

/// What makes a ring modulator; its knobs turn all of it.
struct RingSound {
    float carrierHz = 440.0f;
    float rateHz = 1.0f;   // of the LFO on the carrier
    float octaves = 0.0f;  // how far it moves, each way
    float mix = 0.5f;
    float shape = Lfo::Sine;
    bool isSquare = false;  // the carrier, with its corners rounded
};
using RingUnit = Unit<RingSound>;

/// Multiplies the sound with a carrier: every partial splits into the sum and the difference, and
/// neither the carrier nor the old partial is left.
class RingModulator final : public UnitFx<RingSound> {
public:
    explicit RingModulator(const RingUnit& unit);
    void reset() override;

private:
    void apply(int param, float value) override;
    void plan() noexcept override;
    void play(std::span<float> block, std::span<float> right, int at) noexcept override;
    float roundedSquare(float sine, float step) noexcept;

    float m_square = 0.0f;
    Glide m_octaves, m_carrierHz;
    double m_turns = 0.0;  // of the carrier
    Ramp m_step;           // turns per frame
    MixGlide m_mix;
};
