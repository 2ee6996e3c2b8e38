#pragma once

#include <atomic>
#include <optional>
#include <vector>

#include "practice/disk/SampleFile.h"
#include "practice/tracks/RecorderMixer.h"

/// The ring buffer of the track that records: the audio thread fills it, the disk thread writes
/// each frame to its place in the track's files. One take at a time. It crossfades with what the
/// track held there, at its start and its end; a take into silence keeps its attack.
class TakeBuffer {
public:
    /// The last take is complete on disk.
    bool isFree() const noexcept { return !m_isOpen; }
    /// The position at which the last take began.
    int64_t start() const noexcept { return m_start; }

    // The audio thread.
    void begin(int track, int64_t position) noexcept;
    /// False if there is no room.
    bool push(const StereoSlice& input) noexcept;

    // The disk thread.
    /// Until the take is over, without the frames that may fade out. After a failure nothing more
    /// of it is written, and only the first call tells.
    Result<void> write(const std::filesystem::path& folder, bool isOver);
    /// -1 if nothing of the take has reached the disk.
    int writtenTrack() const { return m_written > m_start ? m_track : -1; }
    /// Once all was written.
    void close();

private:
    static constexpr int kRingFrames = 441000;  // 10 s
    static constexpr int kFadeFrames = RecorderMixer::kRampFrames;

    struct Channel {
        std::vector<float> ring = std::vector<float>(kRingFrames);
        std::optional<SampleFile> file;
    };

    void crossfade(int64_t from, int64_t to, bool isStart);

    std::array<Channel, kTrackChannels> m_channels;
    int m_track = 0;
    bool m_hasFailed = false;
    std::atomic<int64_t> m_start = 0;
    std::atomic<int64_t> m_written = 0;
    std::atomic<int64_t> m_end = 0;
    std::atomic<bool> m_isOpen = false;
};
