#include "practice/looper/LoopPlayer.h"

#include <algorithm>
#include <utility>

void LoopPlayer::begin() noexcept {
    m_mode = Mode::Play;
    m_layerGain = 0.0f;
    m_layer = 0;
    m_isLayerOpen = m_isUndoNew = false;
    m_undone.reset();
    m_packetsToUndo = 0;
}

void LoopPlayer::beginUndo(int fromLayer) noexcept {
    findPacket();
    mix(0, m_withLayer);
    m_isUndoNew = m_packetsToUndo == 0;  // or the next packet is about to be restored anyway
    for (int layer = std::min(fromLayer, m_layer); layer <= m_layer; ++layer) {
        m_undone.set(layer % m_undone.size());
    }
    m_packetsToUndo = m_ring.take().loopPackets();
    m_layerGain = 0.0f;
    m_isLayerOpen = false;
    for (LoopSlot& end : m_ring.tail()) restore(end);
    m_ring.noteUndo();
}

void LoopPlayer::finishUndo() noexcept {
    int left = std::exchange(m_packetsToUndo, 0);
    for (; left > 0 && !m_ring.isStreamed(); --left, m_ring.advance()) restore(*m_ring.current());
}

void LoopPlayer::restore(LoopSlot& slot) const noexcept {
    const auto layersAgo = static_cast<std::size_t>(m_layer - slot.layer);
    if (layersAgo < m_undone.size() && m_undone[slot.layer % m_undone.size()]) {
        slot.sound = slot.undo;
    }
}

void LoopPlayer::findPacket() noexcept {
    const int position = m_ring.position();
    const bool isFirstPass = m_ring.played() < m_ring.take().loopPackets();  // it starts dry
    m_slot = m_ring.current();
    m_tail = m_slot && !isFirstPass && position < std::ssize(m_ring.tail())
                 ? &m_ring.tail()[position]
                 : nullptr;
}

void LoopPlayer::beginPacket(Mode mode) noexcept {
    m_mode = mode;
    const bool overdubs = mode == Mode::Overdub;
    if (!std::exchange(m_isLayerOpen, overdubs) && overdubs) {
        m_undone.reset(++m_layer % m_undone.size());
    }
    m_layerGainBefore = std::exchange(m_layerGain, overdubs ? 1.0f : 0.0f);
    m_fadesToUndone = std::exchange(m_isUndoNew, false);
    findPacket();
    if (m_packetsToUndo > 0) {
        --m_packetsToUndo;
        if (m_slot) restore(*m_slot);
    }
    if (!isLayered()) return;
    for (LoopSlot* slot : {m_slot, m_tail}) {
        if (slot) slot->beginLayer(m_layer);
    }
}

void LoopPlayer::mix(int at, std::span<float> loop) const noexcept {
    if (!m_slot) return (void)std::ranges::fill(loop, 0.0f);
    std::copy_n(m_slot->sound.begin() + at, loop.size(), loop.begin());
    // A recording may begin in the middle of a note; an imported loop, without a tail, does not.
    const bool isStart = m_ring.played() == 0 && m_ring.take().tailPackets > 0;
    for (int i = 0; isStart && i < std::ssize(loop); ++i) loop[i] *= packetFade(0.0f, 1.0f, at + i);
    if (!m_tail) return;
    const int start = m_ring.position() * kPacketFrames + at;
    const auto frames = static_cast<float>(m_ring.take().tailPackets * kPacketFrames);
    for (int i = 0; i < std::ssize(loop); ++i) {
        const float fadeIn = static_cast<float>(start + i) / frames;
        loop[i] = loop[i] * fadeIn + m_tail->sound[at + i] * (1.0f - fadeIn);
    }
}

void LoopPlayer::play(int at, std::span<const float> guitar, std::span<float> loop) noexcept {
    const int count = static_cast<int>(loop.size());
    mix(at, loop);
    for (int i = 0; m_fadesToUndone && i < count; ++i) {
        loop[i] = packetFade(m_withLayer[at + i], loop[i], at + i);
    }
    for (int i = 0; m_mode == Mode::FadeOut && i < count; ++i)
        loop[i] *= packetFade(1.0f, 0.0f, at + i);
    if (!isLayered()) return;
    for (LoopSlot* slot : {m_slot, m_tail}) {
        if (!slot) continue;
        for (int i = 0; i < count; ++i) {
            slot->sound[at + i] += packetFade(m_layerGainBefore, m_layerGain, at + i) * guitar[i];
        }
    }
}

void LoopPlayer::endPacket() noexcept {
    if (!isLayered()) return;
    if (m_slot) m_ring.noteChange(m_ring.position(), *m_slot);
    if (m_tail) m_ring.noteChange(m_ring.take().loopPackets() + m_ring.position(), *m_tail);
}
