#pragma once

#include <array>

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/modulation/UnitFx.h"

/// What makes a tremolo or a panner; knobs turn some of it.
struct TremoloSound {
    float rateHz = 4.0f;
    float ratio = 0.0f;  // a code: how many waves for one of the rate knob's
    float depth = 0.5f;
    float mix = 1.0f;
    float level = 1.0f;
    float tone = 0.0f;  // from dark (-1) to bright (1)
    float shape = Lfo::Sine;
    float sync = 0.0f;
    float apart = 0.0f;  // how far the right side is ahead, in periods
    float pans = 0.0f;   // moves the sound from side to side instead
    float lamp = 0.0f;   // a lamp and a photo cell: rounded tops, deeper than long valleys
    float rise = 0.5f;   // the share of a period from the valley of a sine to its top
};
using TremoloUnit = Unit<TremoloSound>;
using TremoloTurn = Turn<TremoloSound>;

/// An LFO on the volume.
class GainModulator final : public UnitFx<TremoloSound> {
public:
    explicit GainModulator(const TremoloUnit& unit);
    void reset() override;
    void onSampleRateChanged() override;

private:
    struct Side {
        float wave = 0.0f;
        Ramp gain;
        FiltOnePole lows;
    };

    void apply(int param, float value) override;
    void plan() noexcept override;
    void play(std::span<float> left, std::span<float> right, int at) noexcept override;
    void playSide(Side& side, std::span<float> block, int at) noexcept;

    std::array<Side, 2> m_sides;
    Glide m_depth, m_lowGain, m_highGain;
};
