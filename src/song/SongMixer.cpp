/*
 * Adds the song from the ring to the guitar, in pieces of up to 256 frames, and folds the sum to
 * mono on demand. The guitar is copied to the outputs once at most: up front while the fold is on,
 * otherwise when the first song samples arrive. A block with neither leaves the outputs untouched,
 * and process() returns false.
 */
#include "song/SongMixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/graph/BufferBank.h"

bool SongMixer::process(const ProcessBuffers& buffers, SongRing& ring, bool isPlaying) noexcept {
    m_gain.set(gain);
    // No song sounded in the block before, so there is nothing that the gain would have to glide
    // from.
    if (!m_wasHeard) m_gain.arrive();
    m_mono.set(isPlaying && foldsToMono ? 1.0f : 0.0f);
    // After the song stops, the fold goes on until its share has glided back to zero.
    const bool folds = !m_mono.isSilent();
    m_wasHeard = false;
    const auto copyGuitar = [&] {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            copyBuffer(buffers.inputs[c], buffers.outputs[c]);
        }
    };
    if (folds) copyGuitar();
    for (int done = 0; done < buffers.frames(); done += SongRing::kPieceFrames) {
        const auto wanted = std::min<std::size_t>(buffers.frames() - done, m_song[0].size());
        const int count =
            ring.getSamples({m_song[0].data(), wanted}, {m_song[1].data(), wanted}, isPlaying);
        if (count > 0 && !std::exchange(m_wasHeard, true) && !folds) copyGuitar();
        m_gain.scale(std::span(m_song[0]).first(count), std::span(m_song[1]).first(count));
        for (int32_t c = 0; c < buffers.channels; ++c) {
            float* const output = buffers.outputs[c].buffer() + done;
            // Output 1 gets the right side of the song, and the others get the left.
            for (int i = 0; i < count; ++i) output[i] += m_song[c == 1][i];
        }
    }
    if (folds) fold(buffers);
    return m_wasHeard || folds;
}

void SongMixer::fold(const ProcessBuffers& buffers) noexcept {
    const std::span outputs(buffers.outputs, static_cast<std::size_t>(buffers.channels));
    for (int done = 0; done < buffers.frames(); done += SongRing::kPieceFrames) {
        std::array<float, SongRing::kPieceFrames> shares;
        const int frames = std::min(SongRing::kPieceFrames, buffers.frames() - done);
        m_mono.fill(std::span(shares).first(frames));
        for (int i = 0; i < frames; ++i) {
            // The mean has to be complete before an output is overwritten. Samples of 0.2 and 0.6
            // have a mean of 0.4, and a share of 0.5 makes them 0.3 and 0.5.
            float mean = 0.0f;
            for (AutoBuffer& output : outputs) {
                mean += output.buffer()[done + i] / float(buffers.channels);
            }
            for (AutoBuffer& output : outputs) {
                float& sample = output.buffer()[done + i];
                sample = std::lerp(sample, mean, shares[i]);
            }
        }
    }
}
