#pragma once

#include "effects/delay/lines/EchoLine.h"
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
    void play(std::span<const float> in, std::span<float> sum, int at) noexcept;

private:
    bool isAsleep() const noexcept { return m_voice.isResting() && m_quietFrames > m_echo.delay(); }

    bool m_detects;
    PitchVoice m_voice;
    EchoLine m_echo;
    int m_quietFrames = 0;  // since something was written to the line
    Glide m_level{0.02f}, m_feedback;
};
