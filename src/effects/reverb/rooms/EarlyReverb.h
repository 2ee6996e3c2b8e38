#pragma once

#include <array>

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/frame/TableFx.h"
#include "effects/reverb/tanks/EarlyReflections.h"
#include "effects/reverb/tanks/revmodel.h"

/// A high shelf as a row of a table.
struct Shelf {
    float gainDb = 0.0f;
    float freqHz = 1000.0f;
    float slope = 4.0f;

    void design(FiltBiquad& filter) const noexcept {
        filter.designHighShelf(gainDb, freqHz, slope);
    }
};

/// A kind of room: what is heard of its walls, and what of its depth.
struct ReverbVoice {
    float leastRoom, mostRoom;  // as the size goes from 0 to 1
    float dampAt0, dampAt1;     // as the damping goes from 0 to 1
    float earlyGain, reverbGain;
    float wet;
    Shelf early, reverb;
};

/// First reflections and a reverberator behind them, shaped by a voice. The player's own sound
/// passes as it is. For one channel or two, which share the reflections.
class EarlyReverb : public TableFx {
public:
    void getChannelType(int32_t* type) final { *type = m_channels; }
    void reset() override;
    using TableFx::process;
    void process(const ProcessParam& param) final;

protected:
    EarlyReverb(std::span<const ParamRow> rows, int channels);

    /// Main thread. Clears; what was designed before must be designed again.
    void tune(const EarlyReflections::Taps& taps);
    /// Outlives the effect.
    void setVoice(const ReverbVoice& voice) noexcept;
    void setSize(float size) noexcept;
    void setDamping(float damping) noexcept;
    void setLevel(float level) noexcept { m_level.set(level); }
    /// Of everything.
    void setOutputGain(float gain) noexcept { m_output.set(gain); }

    /// What is heard of the room gets a low-pass, from 500 Hz to 8 kHz.
    void setTreble(float knob) noexcept;

    // One filter a channel.
    using Filters = std::array<FiltBiquad, 2>;
    /// On what is heard of the room.
    Filters m_tone;
    /// One more on the reflections, flat unless designed.
    FiltBiquad m_secondEarlyShelf;

private:
    static constexpr int32_t kChunk = 128;

    void play(std::span<float* const> channels, int32_t frames) noexcept;

    int m_channels;
    const ReverbVoice* m_voice;
    float m_size = 0.0f, m_damping = 0.0f;
    EarlyReflections m_reflections;
    revmodel m_model;
    FiltBiquad m_earlyShelf;
    Filters m_reverbShelf;
    Glide m_earlyGain, m_reverbGain, m_level, m_output;
};
