#pragma once

#include <array>
#include <atomic>

#include "engine/graph/AudioProcessor.h"
#include "song/SongRing.h"

/// Adds the song to the guitar.
class SongMixer {
public:
    // Any thread. Both ramp.
    std::atomic<float> gain = 1.0f;
    /// While the song plays, all outputs carry the mean of both sides: for a headset.
    std::atomic<bool> foldsToMono = false;

    /// The render thread. False, and the outputs are left alone, when there is nothing to add.
    bool process(const ProcessBuffers& buffers, SongRing& ring, bool isPlaying) noexcept;

private:
    /// A value that reaches each new target in a straight line.
    class Slope {
    public:
        void aimAt(float target) noexcept;
        void arrive() noexcept { m_left = 0; }
        float value() const noexcept { return m_target - m_step * static_cast<float>(m_left); }
        float next() noexcept;

    private:
        float m_target = 0.0f;
        float m_step = 0.0f;
        int m_left = 0;
    };

    void fold(const ProcessBuffers& buffers) noexcept;

    std::array<std::array<float, SongRing::kPieceFrames>, 2> m_song;
    Slope m_gain;
    Slope m_mono;
    bool m_wasHeard = false;
};
