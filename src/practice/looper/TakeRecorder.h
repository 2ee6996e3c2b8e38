#pragma once

#include <atomic>
#include <optional>
#include <vector>

#include "practice/disk/SampleFile.h"
#include "practice/looper/Take.h"

/// A recording on its way to the disk: the audio thread fills a ring, and the disk
/// thread empties it into the take's sibling. That begins with a head whose length is 0, so after a
/// crash it is no take yet, but can become one.
class TakeRecorder {
public:
    // The audio thread.
    /// Rate, tempo and beats are the take's.
    void begin(const Take& take) noexcept {
        m_take = {take.rateHz, take.tempo, take.beatsPerMeasure};
        m_recorded = m_saved = 0;
    }
    /// In frames.
    int recorded() const noexcept { return m_recorded; }
    /// A tail after the next packet would overwrite what the disk doesn't have yet.
    bool isFull() const noexcept {
        return m_recorded - m_saved >= kRingFrames - kRecordedTailPackets * kPacketFrames;
    }
    void add(std::span<const float> sound) noexcept {
        for (int at = m_recorded; const float sample : sound) m_ring[at++ % kRingFrames] = sample;
        m_recorded += static_cast<int>(sound.size());
    }

    // The disk thread.
    Result<void> writeRecorded();
    /// The player has stopped. A crash from now on leaves the bars that are nearest to this end.
    Result<void> markEnd();
    /// The recording gets this shape, and is ready to become the take. After a failure it is as a
    /// crash would have left it.
    Result<void> finish(const Take& take);
    /// The take stays as it is.
    void drop();
    /// Makes whole bars of what a crash or a full disk has left of a recording. Before its end was
    /// marked, no sound of it is cut off.
    static Result<void> completeCutOff();

private:
    static constexpr int kRingFrames = kRingPackets * kPacketFrames;

    Take m_take;
    std::vector<float> m_ring = std::vector<float>(kRingFrames);
    std::atomic<int> m_recorded = 0;
    std::atomic<int> m_saved = 0;
    std::optional<SampleFile> m_file;
};
