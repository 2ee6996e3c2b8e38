#pragma once

#include <array>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/modulation/UnitFx.h"
#include "effects/modulation/lines/SlidingLine.h"

/// What makes a rotary speaker; knobs turn some of it. The speeds are those of the horn.
struct RotarySound {
    float fast = 0.0f;
    float slowHz = 0.8f;
    float fastHz = 6.7f;
    float hornLevel = 1.0f;
    float drumLevel = 1.0f;
    float mix = 1.0f;
    float apart = 0.3f;  // the two microphones, in turns
    float crossoverHz = 800.0f;
    float closeness = 1.0f;  // of the microphones: above 1 the level and the pitch swing wider
};
using RotaryUnit = Unit<RotarySound>;
using RotaryTurn = Turn<RotarySound>;

/// A horn for the highs and a drum for the lows, which turn against each other, each at its pace,
/// and two microphones before the cabinet.
class RotarySpeaker final : public UnitFx<RotarySound> {
public:
    explicit RotarySpeaker(const RotaryUnit& unit);
    void reset() override;
    void onSampleRateChanged() override;

private:
    using Step = std::array<float, kStepFrames>;
    /// How a rotor sounds.
    struct Build {
        float pace;         // times the horn's speed
        float seconds;      // until it has gone 63 % of the way to a new speed
        float reachMs;      // how much nearer it comes, each way
        float shade;        // what is left of the level behind
        float shadeTreble;  // what is left of the treble besides
    };
    struct Rotor {
        Build build;
        FiltBiquad band;
        SlidingLine line;
        float hz = 0.0f;
        Phase phase;
    };
    /// A rotor as one microphone hears it.
    struct Ear {
        Ramp delay, level, treble;
        FiltOnePole dull;
    };

    void apply(int param, float value) override;
    void plan() noexcept override;
    void aim(Ear& ear, const Rotor& rotor, double turns, float level) noexcept;
    void play(std::span<float> left, std::span<float> right, int at) noexcept override;
    void listen(Ear& ear, const Rotor& rotor, std::span<float> out, int at) noexcept;

    std::array<Rotor, 2> m_rotors;
    std::array<std::array<Ear, 2>, 2> m_ears;  // by side, by rotor
    Glide m_horn, m_drum;                      // levels
    MixGlide m_mix;
};
