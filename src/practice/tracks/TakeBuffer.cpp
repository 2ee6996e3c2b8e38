/*
 * Carries a take from the audio thread to the disk thread through one ring per channel. Positions
 * are frames of the track, and a frame's place in the ring is its position modulo kRingFrames.
 * push() advances m_end and write() advances m_written; what lies between waits for the disk
 * thread, which may crossfade it in place. A take runs from begin() over pushes and writes to a
 * last write with isOver, then close().
 */
#include "practice/tracks/TakeBuffer.h"

#include <algorithm>

#include "dsp/math/peakOf.h"
#include "practice/tracks/trackFiles.h"

namespace {

constexpr float kSilence = 0.001f;

}  // namespace

void TakeBuffer::begin(int track, int64_t position) noexcept {
    m_track = track;
    m_start = m_written = m_end = position;
    m_isOpen = true;
}

bool TakeBuffer::push(const StereoSlice& input) noexcept {
    const int64_t end = m_end, count = std::ssize(input[0]);
    // A block that doesn't fit is refused whole, before anything is copied.
    if (end + count - m_written > kRingFrames) return false;
    // At ring index 440900, a block of 256 frames puts 100 at the end and 156 at the front.
    const int64_t at = end % kRingFrames, untilWrap = std::min(count, kRingFrames - at);
    for (int c = 0; c < kTrackChannels; ++c) {
        std::ranges::copy(input[c].first(untilWrap), m_channels[c].ring.begin() + at);
        std::ranges::copy(input[c].subspan(untilWrap), m_channels[c].ring.begin());
    }
    // Published after the samples, so that the disk thread never sees a position whose frames
    // aren't there yet.
    m_end.store(end + count, std::memory_order_release);
    return true;
}

Result<void> TakeBuffer::write(const std::filesystem::path& folder, bool isOver) {
    // The last kFadeFrames are held back while the take runs, as they can't be faded once they
    // have left the ring.
    const int64_t pushed = m_end, end = isOver ? pushed : pushed - kFadeFrames;
    if (!m_isOpen || m_hasFailed || m_written >= end) return {};
    if (!m_channels[0].file) {
        createTrackFiles(folder);  // somebody may have deleted them
        completeSides(folder, m_track, m_start + kFadeFrames);
        for (int c = 0; c < kTrackChannels; ++c) {
            m_channels[c].file.emplace(filePathOfTrack(folder, m_track, c),
                                       SampleFile::Mode::Update);
        }
        // Must precede the writing below, which replaces the old sound that it reads. At position
        // 0 there is nothing before the take to fade from.
        if (m_start > 0) crossfade(m_start, std::min(m_start + kFadeFrames, pushed), true);
    }
    // Only a take that ends inside older sound fades out into it.
    if (const int64_t length = framesOfTrack(folder, m_track); isOver && pushed < length) {
        completeSides(folder, m_track, length);
        crossfade(std::max(m_start.load(), pushed - kFadeFrames), pushed, false);
    }
    while (m_written < end) {
        const int64_t at = m_written % kRingFrames;
        const int64_t count = std::min(end - m_written, kRingFrames - at);
        for (auto& [ring, file] : m_channels) {
            file->write(byteOfFrame(m_written), std::span<const float>(ring).subspan(at, count));
        }
        for (const Channel& channel : m_channels) {
            m_hasFailed = !channel.file->result();
            if (m_hasFailed) return channel.file->result();
        }
        // Reached only if both channels were written; after a failure the position stays.
        m_written += count;
    }
    return {};
}

/// Mixes these frames of the take with what the track still holds there. After silence a take keeps
/// its attack, and loses only the step with which a note that rings already would begin.
void TakeBuffer::crossfade(int64_t from, int64_t to, bool isStart) {
    std::array<float, kFadeFrames> space;
    const auto old = std::span(space).first(to - from);
    for (auto& [ring, file] : m_channels) {
        file->read(byteOfFrame(from), old);
        const bool keepsAttack = isStart && peakOf(old) < kSilence;
        // Taken before the loop, which changes that very sample.
        const float step = ring[from % kRingFrames];
        for (int64_t i = 0; i < to - from; ++i) {
            const float way = static_cast<float>(i) / static_cast<float>(to - from);
            float& sample = ring[(from + i) % kRingFrames];
            // At a start the old sound's share falls from 1: a quarter of the way in, 0.8 over an
            // old 0.4 gives 0.8 + 0.75 * -0.4 = 0.5. With the attack kept, a fading offset is
            // subtracted instead: a first sample of 0.2 over silence becomes 0, and halfway only
            // 0.1 is taken off.
            sample += (isStart ? 1.0f - way : way) * (old[i] - (keepsAttack ? step : sample));
        }
    }
}

void TakeBuffer::close() {
    for (Channel& channel : m_channels) channel.file.reset();
    m_hasFailed = false;
    // Comes last, since isFree() lets the next take begin. The positions stay, so writtenTrack()
    // still answers.
    m_isOpen = false;
}
