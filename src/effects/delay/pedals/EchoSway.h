#pragma once

#include <span>

#include "dsp/delay/DelayLine.h"
#include "dsp/fades/Fade.h"

/// A chorus on echoes: they are heard 16 ms later, swaying slow and wide or fast and narrow, with a
/// little of the straight ones.
class EchoSway {
public:
    /// Main thread. Clears.
    void onSampleRateChanged();
    void clear() noexcept;
    void setOn(bool on) noexcept { m_on.setOn(on); }
    void setFast(bool fast) noexcept { m_fast.setOn(fast); }

    /// Before each step of kStepFrames.
    void plan() noexcept;
    void process(std::span<float> echoes, int at) noexcept;

private:
    float slowWave() noexcept;

    DelayLine m_line;
    Fade m_on, m_fast;
    Ramp m_delay;
    double m_fastTurns = 0.0;
    int32_t m_slowFrame = 0;  // of its period
    float m_slow = 0.0f;
};
