#pragma once

#include <memory>

#include "effects/pitch/PitchVoice.h"

namespace soundtouch {
class SoundTouch;
}

/// Shifts the pitch in the time domain, with SoundTouch. That answers in bursts, and with too
/// little while the pitch falls; here the bursts become a steady stream, with a reserve of 10 ms.
class SpliceShifter {
public:
    /// Main thread, both.
    SpliceShifter();
    ~SpliceShifter();
    /// Main thread: adopts the current rate, and grows all buffers as far as playing needs them.
    void onSampleRateChanged();
    void clear() noexcept;

    /// From -36 to 24. SoundTouch designs its anti-alias filter anew for each change, and makes
    /// five small allocations for it: the only ones on the audio thread.
    void setSemitones(float semitones) noexcept;

    /// Takes a step of sound and gives one. Answers how much of it can be heard at its end, from 0
    /// to 1: that falls before the stream runs dry, and stays 0 until the reserve is back.
    float exchange(const StepBuffer& in, StepBuffer& out) noexcept;

private:
    int framesOf(float seconds) const noexcept { return static_cast<int>(seconds * m_rate); }

    std::unique_ptr<soundtouch::SoundTouch> m_library;
    float m_rate = 0.0f;
    float m_semitones = 0.0f;
    int m_toWait = 0;  // frames from the first burst until the stream begins
    float m_presence = 0.0f;
    bool m_beginsAnew = false;  // once the stream has faded
};
