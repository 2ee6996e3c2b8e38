#pragma once

#include <atomic>
#include <optional>
#include <vector>

#include "practice/disk/SampleFile.h"
#include "practice/tracks/RecorderMixer.h"

/// The ring buffer of the track that records: the audio thread fills it, the disk thread writes
/// each frame to its place in the track's files. One take at a time.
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
    /// After a failure nothing more of this take is written, and only the first call tells.
    Result<void> write(const std::filesystem::path& folder);
    /// Once all was pushed and written.
    void close();

private:
    static constexpr int kRingFrames = 441000;  // 10 s

    struct Channel {
        std::vector<float> ring = std::vector<float>(kRingFrames);
        std::optional<SampleFile> file;
    };

    std::array<Channel, kTrackChannels> m_channels;
    int m_track = 0;
    bool m_hasFailed = false;
    std::atomic<int64_t> m_start = 0;
    std::atomic<int64_t> m_written = 0;
    std::atomic<int64_t> m_end = 0;
    std::atomic<bool> m_isOpen = false;
};
