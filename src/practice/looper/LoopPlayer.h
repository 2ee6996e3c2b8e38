#pragma once

#include <bitset>
#include <limits>

#include "practice/looper/LoopRing.h"

/// Plays the packets of a LoopRing: the crossfade at the loop's start, overdub, undo and the final
/// fade. Each Overdub makes a layer, and Undo takes back the packets that the last one has changed.
/// A layer fades in and out over a packet, or the loop would click there in every pass. Audio
/// thread.
class LoopPlayer {
public:
    enum class Mode { Play, Overdub, FadeOut };

    explicit LoopPlayer(LoopRing& ring) : m_ring(ring) {}

    void begin() noexcept;
    static constexpr int kLastLayer = std::numeric_limits<int>::max();
    /// Takes back the layers from this one on: the tail at once, and the loop over the pass that
    /// begins with the next packet.
    void beginUndo(int fromLayer) noexcept;
    /// The disk thread, once nothing plays: restores at once what an undo hasn't reached yet.
    void finishUndo() noexcept;

    /// The mode holds for the whole packet.
    void beginPacket(Mode mode) noexcept;
    Mode mode() const noexcept { return m_mode; }
    /// A slice of the packet, from frame `at` on: gives the loop, and overdubs the guitar.
    void play(int at, std::span<const float> guitar, std::span<float> loop) noexcept;
    void endPacket() noexcept;

private:
    void findPacket() noexcept;
    void restore(LoopSlot& slot) const noexcept;
    void mix(int at, std::span<float> loop) const noexcept;
    /// The guitar goes into this packet.
    bool isLayered() const noexcept { return m_layerGainBefore > 0.0f || m_layerGain > 0.0f; }

    LoopRing& m_ring;
    Mode m_mode = Mode::Play;
    LoopSlot* m_slot = nullptr;      // null while the disk is late
    LoopSlot* m_tail = nullptr;      // null unless it crossfades
    float m_layerGainBefore = 0.0f;  // at the packet's start
    float m_layerGain = 0.0f;        // at its end
    int m_layer = 0;                 // the last one
    bool m_isLayerOpen = false;
    std::bitset<1024> m_undone;  // which of the last layers an undo took back
    int m_packetsToUndo = 0;
    bool m_isUndoNew = false;
    bool m_fadesToUndone = false;  // from m_withLayer, over this packet
    Packet m_withLayer = {};       // what the first packet of an undo would have been
};
