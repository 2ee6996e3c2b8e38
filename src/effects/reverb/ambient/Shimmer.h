#pragma once

#include <array>
#include <span>

#include "dsp/envelopes/Ramp.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/pitch/PitchEngine.h"
#include "effects/reverb/ambient/AmbientDelay.h"

/// What a reverb hears besides the player when it shimmers: a pad that climbs octave by octave, and
/// the reverb's own tail an octave up.
class Shimmer {
public:
    Shimmer();

    /// Main thread: adopts the current rate.
    void onSampleRateChanged();
    void clear() noexcept;
    void setDecay(float knob) noexcept;

    /// Turns the player's sound into the shimmer of the frames that lie at `at` in the step.
    void process(std::span<float> sound, int at) noexcept;
    /// The tail of the same frames, which is heard in the next step.
    void listen(std::span<const float> tail, int at) noexcept;

private:
    FiltBiquad m_body, m_returnHighCut, m_returnLowCut;
    AmbientDelay m_climb;
    PitchEngine m_sustain{PitchEngine::Spectral};
    PitchEngine m_octave{PitchEngine::Upward};
    float m_again = 0.3f;
    std::array<float, kStepFrames> m_return = {};
};
