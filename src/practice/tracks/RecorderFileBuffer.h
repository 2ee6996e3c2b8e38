#pragma once

#include <atomic>
#include <optional>
#include <vector>

#include "practice/disk/SampleFile.h"

/// The read-ahead of one track file: a ring buffer that the disk thread fills and the audio thread
/// reads, both at absolute positions, which only grow between two calls of open().
class RecorderFileBuffer {
public:
    static constexpr int kChunkFrames = 8192;

    /// The disk thread, while the audio thread doesn't read.
    void open(const std::filesystem::path& file);
    /// The disk thread. Nobody needs what lies before `position` any more.
    void fill(int64_t position);
    /// The audio thread: every `stride`th sample from `position` on. False if the disk is late.
    bool read(int64_t position, int stride, std::span<float> samples) const noexcept;

private:
    static constexpr int kRingFrames = 8 * kChunkFrames;  // seven chunks ahead are 1.3 s

    std::optional<SampleFile> m_file;
    std::vector<float> m_ring = std::vector<float>(kRingFrames);
    std::atomic<int64_t> m_filledTo = 0;
};
