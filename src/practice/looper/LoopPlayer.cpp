#include "practice/looper/LoopPlayer.h"

#include <algorithm>

void LoopPlayer::begin() noexcept {
    m_mode = Mode::Play;
    m_undo = {};
}

void LoopPlayer::beginUndo() noexcept {
    m_toRenew = m_ring.take().loopPackets;
    m_undo = {m_ring.position(), m_toRenew};
    for (LoopSlot& end : m_ring.tail()) end.restore();
}

void LoopPlayer::beginPacket(Mode mode) noexcept {
    const int length = m_ring.take().loopPackets;
    const int position = m_ring.position();
    if (mode == Mode::Overdub && m_mode != mode) m_toRenew = length;
    m_mode = mode;
    m_slot = m_ring.current();
    m_tail = nullptr;
    if (mode == Mode::FadeOut) return;

    // An undo that misses a packet goes round once more.
    if (m_undo.count > 0) {
        if (m_slot) m_slot->restore();
        m_undo = {position + 1, m_slot ? m_undo.count - 1 : length};
    }
    const bool isRenewing = mode == Mode::Overdub && m_toRenew > 0;
    if (isRenewing) --m_toRenew;
    if (!m_slot) return;
    LoopSlot* const tail =
        position < std::ssize(m_ring.tail()) ? &m_ring.tail()[position] : nullptr;
    if (m_ring.played() >= length) m_tail = tail;  // the first pass starts dry
    if (isRenewing) m_slot->renewUndo();
    if (isRenewing && tail) tail->renewUndo();
}

void LoopPlayer::play(int at, std::span<const float> guitar, std::span<float> loop) noexcept {
    if (!m_slot) {
        std::ranges::fill(loop, 0.0f);
        return;
    }
    const int count = static_cast<int>(loop.size());
    std::copy_n(m_slot->sound.begin() + at, count, loop.begin());
    if (m_mode == Mode::FadeOut) {
        for (int i = 0; i < count; ++i)
            loop[i] *= 1.0f - static_cast<float>(at + i) / kPacketFrames;
    }
    if (m_tail) {
        const int start = m_ring.position() * kPacketFrames + at;
        const auto frames = static_cast<float>(m_ring.take().tailPackets * kPacketFrames);
        for (int i = 0; i < count; ++i) {
            const float fadeIn = static_cast<float>(start + i) / frames;
            loop[i] = loop[i] * fadeIn + m_tail->sound[at + i] * (1.0f - fadeIn);
        }
    }
    if (m_mode != Mode::Overdub) return;
    for (LoopSlot* slot : {m_slot, m_tail}) {
        if (!slot) continue;
        for (int i = 0; i < count; ++i) slot->sound[at + i] += guitar[i];
        slot->isChanged = true;
    }
}
