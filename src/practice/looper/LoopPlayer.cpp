#include "practice/looper/LoopPlayer.h"

#include <algorithm>
#include <utility>

void LoopPlayer::begin() noexcept {
    m_mode = Mode::Play;
    m_undo = {};
    m_layerGain = 0.0f;
    m_isUndoNew = false;
}

void LoopPlayer::beginUndo() noexcept {
    findPacket();
    mix(0, m_undone);
    m_isUndoNew = m_undo.count == 0;  // or the next packet is about to be restored anyway
    m_toRenew = m_ring.take().loopPackets;
    m_undo = {m_ring.position(), m_toRenew};
    m_layerGain = 0.0f;
    for (LoopSlot& end : m_ring.tail()) end.restore();
}

void LoopPlayer::findPacket() noexcept {
    const int position = m_ring.position();
    const bool isFirstPass = m_ring.played() < m_ring.take().loopPackets;  // it starts dry
    m_slot = m_ring.current();
    m_tail = m_slot && !isFirstPass && position < std::ssize(m_ring.tail())
                 ? &m_ring.tail()[position]
                 : nullptr;
}

void LoopPlayer::beginPacket(Mode mode) noexcept {
    const int length = m_ring.take().loopPackets;
    const int position = m_ring.position();
    if (mode == Mode::Overdub && m_mode != mode) m_toRenew = length;
    m_mode = mode;
    m_layerGainBefore = std::exchange(m_layerGain, mode == Mode::Overdub ? 1.0f : 0.0f);
    m_fadesToUndone = std::exchange(m_isUndoNew, false);
    findPacket();

    // An undo that misses a packet goes round once more.
    if (m_undo.count > 0) {
        if (m_slot) m_slot->restore();
        m_undo = {position + 1, m_slot ? m_undo.count - 1 : length};
    }
    if (!isLayered() || m_toRenew == 0) return;
    --m_toRenew;
    if (!m_slot) return;
    m_slot->renewUndo();
    if (position < std::ssize(m_ring.tail())) m_ring.tail()[position].renewUndo();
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
        loop[i] = packetFade(m_undone[at + i], loop[i], at + i);
    }
    for (int i = 0; m_mode == Mode::FadeOut && i < count; ++i)
        loop[i] *= packetFade(1.0f, 0.0f, at + i);
    if (!isLayered()) return;
    for (LoopSlot* slot : {m_slot, m_tail}) {
        if (!slot) continue;
        for (int i = 0; i < count; ++i) {
            slot->sound[at + i] += packetFade(m_layerGainBefore, m_layerGain, at + i) * guitar[i];
        }
        slot->isChanged = true;
    }
}
