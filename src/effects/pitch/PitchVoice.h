#pragma once

#include <array>
#include <span>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/pitch/PitchEngine.h"

/// Room for the frames of one step.
using StepBuffer = std::array<float, kStepFrames>;

/// A pitch engine in a stepped effect, which rests while nobody wants to hear it. Its input fades
/// in and out, and it rests only once it has fallen silent: it comes and goes without a click.
class PitchVoice {
public:
    /// What the effects multiply an engine's sound by, to be as loud as the guitar.
    static constexpr float kMakeUpGain = 4.0f;

    /// Voices with different `leadFrames` take their hops in different blocks.
    PitchVoice(PitchEngine::Form form, float semitones, int leadFrames = 0);

    PitchEngine& engine() noexcept { return m_engine; }
    void reset() noexcept;

    /// Before each step.
    void plan(bool isWanted) noexcept;
    bool isResting() const noexcept { return m_isResting; }
    /// The frames of a step from `at` on. `out` has room for as many, and may be `in`.
    void play(std::span<const float> in, float* out, int at) noexcept;

private:
    PitchEngine m_engine;
    int m_leadFrames;
    Glide m_input{0.007f};
    bool m_isResting = true;
    int m_unwantedSteps = 0;
    int m_restedSteps = 0;  // within the longest hop
};
