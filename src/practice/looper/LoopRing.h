#pragma once

#include <atomic>
#include <vector>

#include "core/threads/BoundedQueue.h"
#include "practice/looper/LoopFiles.h"

/// The part of the loop that is in memory. A loop that fits stays there; a longer one is streamed:
/// the disk thread puts the packets that follow in the place of those that were played. Every
/// packet that a layer has changed goes to the disk thread at once, so a crash costs a second of
/// it.
class LoopRing {
public:
    // The audio thread, or the disk thread while nothing plays.
    /// Goes to the start of a loop whose first packets are in the slots.
    void rewind(const Take& take) noexcept;
    const Take& take() const noexcept { return m_take; }
    bool isStreamed() const noexcept { return m_take.loopPackets() > kRingPackets; }
    LoopSlot& slot(int64_t index) noexcept { return m_slots[index % kRingPackets]; }
    std::span<LoopSlot> tail() noexcept { return std::span(m_tail).first(m_take.tailPackets); }
    /// Packets since the start of the run.
    int64_t played() const noexcept { return m_played; }
    int position() const noexcept { return static_cast<int>(m_played % m_take.loopPackets()); }
    /// The packet at position(); null if the disk is late.
    LoopSlot* current() noexcept;
    void advance() noexcept { ++m_played; }
    /// Before the first packet.
    void skipTo(int packet) noexcept { m_played = packet; }
    /// A layer has changed this packet of the take.
    void noteChange(int packet, const LoopSlot& slot) noexcept;
    void noteUndo() noexcept;

    // The disk thread.
    /// Fills the slots from the files, and rewinds.
    Result<void> load(const Take& expected);
    /// Opens the files for slots that are filled.
    Result<void> attach() { return m_files.open(m_take); }
    /// Writes what has changed, and reads what follows.
    Result<void> catchUp();
    /// Why there is no room for the last layer, once.
    Result<void> takeRefusal() { return m_files.takeRefusal(); }
    int refusedLayer() const { return m_files.refusedLayer(); }
    Result<void> close();

private:
    void note(const LoopChange& change) noexcept;
    void writeChanges();

    Take m_take;
    std::vector<LoopSlot> m_slots = std::vector<LoopSlot>(kRingPackets);
    std::array<LoopSlot, kMostTailPackets> m_tail;
    // The slots from m_played to m_loaded are the audio thread's, the others the disk thread's.
    std::atomic<int64_t> m_played = 0;
    std::atomic<int64_t> m_loaded = 0;
    // A streamed loop can't fill it: without the disk thread it runs out of packets first.
    BoundedQueue<LoopChange> m_changes{2 * kRingPackets};
    std::atomic<bool> m_hasMissedChanges = false;
    int m_lastLayer = 0;
    LoopFiles m_files;
};
