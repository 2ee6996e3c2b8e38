#pragma once

#include <atomic>

#include "audio/io/ProcessBlock.h"

/// Fades the sound in when it starts and out before it stops, behind the block that makes it.
///
/// The audio thread owns the fade. The main thread only posts what it wishes; the newest wish wins.
class QKAudioIORenderer {
public:
    enum FadeMode : int32_t { Steady, FadingIn, FadingOut, Silent };
    static constexpr float kShortestFadeSeconds = 0.005f;  // a short block would be a click

    /// Audio thread: processes and fades in place.
    void performThru(const SoundBlock& block) noexcept;

    // Main thread.
    /// From silence, unless a fade-in is running already.
    void fadeIn() noexcept;
    /// From where the sound is now. False when it is fading out or silent already.
    bool fadeOut() noexcept;
    /// The device has stopped, after a fade-out or by itself: what comes next is heard.
    void stopped() noexcept;
    /// Before the device starts: its first sound rises from silence, without a fade-in within 5 ms.
    void startSilent() noexcept { m_gain = 0.0f; }
    FadeMode fadeMode() const noexcept { return m_mode; }

    /// Before the device starts; may be null.
    void setProcess(ProcessBlock* process) noexcept { m_process = process; }

    std::atomic<float> sampleRateHz = 44100.0f;
    std::atomic<float> fadeInSeconds = 1.0f;
    std::atomic<float> fadeOutSeconds = 1.0f;

private:
    enum Wish : int32_t { None, FadeIn, FadeOut, StaySilent, GoOn };

    void obey(Wish wish) noexcept;
    float nextGain(const SoundBlock& block) noexcept;

    std::atomic<ProcessBlock*> m_process = nullptr;
    std::atomic<Wish> m_wish = None;
    std::atomic<FadeMode> m_mode = Steady;  // only the audio thread writes it
    float m_gain = 1.0f;                    // at the end of the last block
    double m_lastSampleTime = 0.0;
};
