#pragma once

#include <atomic>
#include <optional>
#include <vector>

#include "practice/disk/SampleFile.h"
#include "practice/looper/Take.h"

/// A packet of the loop, and what it held before the last overdub.
struct LoopSlot {
    Packet sound = {};
    Packet undo = {};
    bool isChanged = false;  // differs from the take file
    bool isUndoChanged = false;

    void hold(const Packet& packet) noexcept {
        sound = undo = packet;
        isChanged = isUndoChanged = false;
    }
    void restore() noexcept {
        sound = undo;
        isChanged = true;
    }
    void renewUndo() noexcept {
        undo = sound;
        isUndoChanged = true;
    }
};

/// The packets that an undo hasn't reached yet.
struct UndoRest {
    int from = 0;
    int count = 0;
};

/// The part of the loop that is in memory. A loop that fits stays there; a longer one is streamed:
/// the disk thread writes back what was played, and puts the packets that follow in its place.
class LoopRing {
public:
    // The audio thread, or the disk thread while nothing plays.
    /// Goes to the start of a loop whose first packets are in the slots.
    void rewind(const Take& take) noexcept;
    const Take& take() const noexcept { return m_take; }
    bool isStreamed() const noexcept { return m_take.loopPackets > kRingPackets; }
    LoopSlot& slot(int64_t index) noexcept { return m_slots[index % kRingPackets]; }
    std::span<LoopSlot> tail() noexcept { return std::span(m_tail).first(m_take.tailPackets); }
    /// Packets since the start of the run.
    int64_t played() const noexcept { return m_played; }
    int position() const noexcept { return static_cast<int>(m_played % m_take.loopPackets); }
    /// The packet at position(); null if the disk is late.
    LoopSlot* current() noexcept;
    void advance() noexcept { ++m_played; }

    // The disk thread.
    /// Fills the slots from the files, and rewinds.
    Result<void> load(const Take& expected);
    /// Opens the files for slots that are filled, and makes the undo file if there is none.
    Result<void> attach();
    Result<void> refill();
    /// Writes back all changes, and completes an undo that was cut short.
    Result<void> close(UndoRest rest);

private:
    void read(LoopSlot& slot, int packet);
    void writeBack(LoopSlot& slot, int packet);
    Result<void> result() const;

    Take m_take;
    std::vector<LoopSlot> m_slots = std::vector<LoopSlot>(kRingPackets);
    std::array<LoopSlot, kMostTailPackets> m_tail;
    // The slots from m_played to m_loaded are the audio thread's, the others the disk thread's.
    std::atomic<int64_t> m_played = 0;
    std::atomic<int64_t> m_loaded = 0;
    std::optional<SampleFile> m_file;
    std::optional<SampleFile> m_undoFile;
    bool m_hasLostUndo = false;
};
