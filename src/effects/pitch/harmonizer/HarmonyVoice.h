#pragma once

#include "dsp/delay/DelayLine.h"
#include "effects/pitch/PitchVoice.h"

/// One voice of the harmonizer: a pitch engine, and behind it a delay with feedback.
class HarmonyVoice {
public:
    /// The first voice finds the note for all others, and so never rests.
    explicit HarmonyVoice(int number);

    PitchEngine& engine() noexcept { return m_voice.engine(); }
    /// Main thread.
    void onSampleRateChanged();
    void reset() noexcept;

    /// Before each step. A delay longer than the line is limited to it.
    void plan(float level, float delayFrames, float feedback) noexcept;
    /// Adds the voice to `sum`, for the frames of a step from `at` on.
    void play(std::span<const float> in, float* sum, int at) noexcept;

private:
    bool isAsleep() const noexcept { return m_voice.isResting() && m_quietFrames > m_delay; }

    bool m_detects;
    PitchVoice m_voice;
    DelayLine m_line;
    double m_delay = 0.0, m_delayTarget = 0.0;  // frames
    bool m_isFresh = true;
    float m_last = 0.0f;
    int m_quietFrames = 0;  // since something was written to the line
    Glide m_level{0.02f}, m_feedback;
};
