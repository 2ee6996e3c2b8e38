#pragma once

#include "practice/looper/LoopRing.h"

/// Plays the packets of a LoopRing: the crossfade at the loop's start, overdub, undo and the final
/// fade. A layer fades in and out over a packet, or the loop would click there in every pass. Audio
/// thread.
class LoopPlayer {
public:
    enum class Mode { Play, Overdub, FadeOut };

    explicit LoopPlayer(LoopRing& ring) : m_ring(ring) {}

    void begin() noexcept;
    /// Restores the tail at once, and the loop over the pass that begins with the next packet.
    void beginUndo() noexcept;
    UndoRest undoRest() const noexcept { return m_undo; }

    /// The mode holds for the whole packet.
    void beginPacket(Mode mode) noexcept;
    Mode mode() const noexcept { return m_mode; }
    /// A slice of the packet, from frame `at` on: gives the loop, and overdubs the guitar.
    void play(int at, std::span<const float> guitar, std::span<float> loop) noexcept;

private:
    void findPacket() noexcept;
    void mix(int at, std::span<float> loop) const noexcept;
    /// The guitar goes into this packet.
    bool isLayered() const noexcept { return m_layerGainBefore > 0.0f || m_layerGain > 0.0f; }

    LoopRing& m_ring;
    Mode m_mode = Mode::Play;
    LoopSlot* m_slot = nullptr;      // null while the disk is late
    LoopSlot* m_tail = nullptr;      // null unless it crossfades
    float m_layerGainBefore = 0.0f;  // at the packet's start
    float m_layerGain = 0.0f;        // at its end
    int m_toRenew = 0;               // packets whose undo copy is older than this overdub
    UndoRest m_undo;
    bool m_isUndoNew = false;
    bool m_fadesToUndone = false;  // from m_undone, over this packet
    Packet m_undone = {};          // what the first packet of an undo would have been
};
