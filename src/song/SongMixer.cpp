#include "song/SongMixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/graph/BufferBank.h"

void SongMixer::Slope::aimAt(float target) noexcept {
    if (target == m_target) return;
    m_step = (target - value()) / SongRing::kRampFrames;
    m_target = target;
    m_left = SongRing::kRampFrames;
}

float SongMixer::Slope::next() noexcept {
    if (m_left > 0) --m_left;
    return value();
}

bool SongMixer::process(const ProcessBuffers& buffers, SongRing& ring, bool isPlaying) noexcept {
    m_gain.aimAt(gain);
    if (!m_wasHeard) m_gain.arrive();
    m_mono.aimAt(isPlaying && foldsToMono ? 1.0f : 0.0f);
    const bool folds = m_mono.value() > 0.0f || (isPlaying && foldsToMono);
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
        for (int i = 0; i < count; ++i) {
            const float level = m_gain.next();
            for (int32_t c = 0; c < buffers.channels; ++c) {
                buffers.outputs[c].buffer()[done + i] += level * m_song[c == 1][i];
            }
        }
    }
    if (folds) fold(buffers);
    return m_wasHeard || folds;
}

void SongMixer::fold(const ProcessBuffers& buffers) noexcept {
    const std::span outputs(buffers.outputs, static_cast<std::size_t>(buffers.channels));
    for (int i = 0; i < buffers.frames(); ++i) {
        float mean = 0.0f;
        for (AutoBuffer& output : outputs) mean += output.buffer()[i] / float(buffers.channels);
        const float share = m_mono.next();
        for (AutoBuffer& output : outputs) {
            output.buffer()[i] = std::lerp(output.buffer()[i], mean, share);
        }
    }
}
