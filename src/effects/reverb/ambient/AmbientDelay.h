#pragma once

#include "dsp/delay/DelayLine.h"
#include "dsp/filters/FiltOnePole.h"

/// Echoes that climb: grains of the line are played faster than they were written, and what is
/// heard is written again, an octave higher each time.
class AmbientDelay {
public:
    /// Main thread: adopts the current rate. Clears.
    void onSampleRateChanged();
    void clear() noexcept;

    void setPitch(float semitones) noexcept;
    void setFeedback(float gain) noexcept { m_feedback = gain; }
    void setGrainLength(float seconds) noexcept { m_grainSeconds = seconds; }
    /// The echoes come later by twice this time, from the next grain on.
    void setDelayTime(float seconds) noexcept { m_delaySeconds = seconds; }
    void setDryGain(float gain) noexcept { m_dryGain = gain; }
    void setWetGain(float gain) noexcept { m_wetGain = gain; }

    /// `sound` becomes itself and its echoes.
    void processBlock(std::span<float> sound) noexcept;

private:
    /// A place in the line, counted back from the next sample.
    struct Head {
        double delay = 0.0;
        void read(const DelayLine& line, float speed, std::span<float> out) noexcept;
    };

    void startGrain() noexcept;
    void playChunk(std::span<float> sound) noexcept;

    DelayLine m_line;
    FiltOnePole m_dcBlock, m_highCut;
    float m_speed = 1.0f;
    float m_feedback = 0.0f;
    float m_grainSeconds = 0.3f, m_delaySeconds = 0.0f;
    float m_dryGain = 1.0f, m_wetGain = 1.0f;
    Head m_now, m_before;
    int32_t m_grain = 0;   // frames of one
    int32_t m_fade = 0;    // from one grain to the next
    int32_t m_played = 0;  // frames of the grain that runs
};
