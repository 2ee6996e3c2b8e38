#pragma once

#include <array>
#include <atomic>

#include "dsp/envelopes/Glide.h"
#include "engine/graph/AudioProcessor.h"
#include "song/SongRing.h"

/// Adds the song to the guitar.
class SongMixer {
public:
    // Any thread. Both glide.
    std::atomic<float> gain = 1.0f;
    /// While the song plays, all outputs carry the mean of both sides: for a headset.
    std::atomic<bool> foldsToMono = false;

    /// The render thread. False, and the outputs are left alone, when there is nothing to add.
    bool process(const ProcessBuffers& buffers, SongRing& ring, bool isPlaying) noexcept;

private:
    void fold(const ProcessBuffers& buffers) noexcept;

    std::array<std::array<float, SongRing::kPieceFrames>, 2> m_song;
    Glide m_gain, m_mono;
    bool m_wasHeard = false;
};
