#pragma once

#include <array>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/modulation/UnitFx.h"
#include "effects/modulation/lines/SlidingLine.h"

/// One reader of the delay line.
struct ChorusVoice {
    float turns = 0.0f;  // its wave is so far ahead
    float left = 1.0f;   // gains
    float right = 1.0f;
    float stretch = 1.0f;  // its delay in the middle, as a multiple of the unit's
};

/// What makes a chorus, a vibrato or a flanger; knobs turn some of it.
struct ChorusSound {
    float rateHz = 1.0f;
    float delayMs = 7.0f;  // in the middle of the sweep
    float depthMs = 0.0f;  // each way, for choruses
    float octaves = 0.0f;  // each way, for flangers: even to the ear over a wide range
    float feedback = 0.0f;
    float mix = 0.5f;  // 0 dry, 1 wet
    float level = 1.0f;
    float lowCutHz = 0.0f;  // of the wet sound
    float highCutHz = 7000.0f;
    float shape = Lfo::Sine;
    float sync = 0.0f;
    // Some units are a chorus and a vibrato, each with its own knobs.
    float vibrato = 0.0f;
    float vibratoHz = 5.0f;
    float vibratoMs = 0.0f;
    std::span<const ChorusVoice> voices = {};  // up to 8
    // Some have a switch that leaves the knobs aside.
    float usesPreset = 0.0f;
    const ChorusSound* preset = nullptr;
};
using ChorusUnit = Unit<ChorusSound>;
using ChorusTurn = Turn<ChorusSound>;

/// Delays that an LFO makes longer and shorter, beside the dry sound.
class MultiVoiceChorus final : public UnitFx<ChorusSound> {
public:
    explicit MultiVoiceChorus(const ChorusUnit& unit);
    void reset() override;
    void onSampleRateChanged() override;

private:
    static constexpr std::size_t kMostVoices = 8;
    using Step = std::array<float, kStepFrames>;
    struct Side {
        SlidingLine line;
        FiltOnePole lowCut;
        FiltBiquad highCut;
    };

    const ChorusSound& heard() const noexcept {
        return m_sound.usesPreset > 0.5f ? *m_sound.preset : m_sound;
    }
    bool isVibrato() const noexcept { return heard().vibrato > 0.5f; }
    void apply(int param, float value) override;
    void designFilters() noexcept;
    void plan() noexcept override;
    void aimVoices(const WaveTable& wave) noexcept;
    void play(std::span<float> left, std::span<float> right, int at) noexcept override;
    void playSide(Side& side, std::span<float> block, float ChorusVoice::*gain, int at) noexcept;

    std::array<Ramp, kMostVoices> m_delays;  // in samples
    std::array<Side, 2> m_sides;
    Glide m_middle{0.036f};  // ms; a turned delay bends the pitch, as tape does
    Glide m_depth;
    Glide m_octaves, m_feedback;
    MixGlide m_mix;
    int m_ahead = 1;  // so many frames can be read before they are written
};
