#include "practice/looper/LoopRing.h"

#include <algorithm>

#include "practice/looper/takeFiles.h"

void LoopRing::rewind(const Take& take) noexcept {
    m_take = take;
    m_played = 0;
    m_loaded = std::min(take.loopPackets(), kRingPackets);
    m_lastLayer = 0;
}

LoopSlot* LoopRing::current() noexcept {
    if (!isStreamed()) return &slot(position());
    return m_played < m_loaded ? &slot(m_played) : nullptr;
}

void LoopRing::noteChange(int packet, const LoopSlot& slot) noexcept {
    m_lastLayer = slot.layer;
    note({packet, slot.layer, slot.sound});
}

void LoopRing::noteUndo() noexcept { note({LoopChange::kUndo, m_lastLayer, {}}); }

void LoopRing::note(const LoopChange& change) noexcept {
    if (!m_changes.push(change)) m_hasMissedChanges = true;
}

Result<void> LoopRing::load(const Take& expected) {
    const auto take = Take::of(takePath());
    if (!take) return Failure{take.error()};
    if (*take != expected) return Failure{"The loop's file has changed."};
    rewind(expected);
    if (auto opened = attach(); !opened) return opened;
    for (int packet = 0; packet < m_loaded; ++packet) m_files.read(packet, slot(packet));
    for (int packet = m_take.loopPackets(); LoopSlot & end : tail()) m_files.read(packet++, end);
    return m_files.result();
}

Result<void> LoopRing::catchUp() {
    if (!m_files.isOpen()) return {};
    const int64_t played = m_played;  // first: all that was changed until then is written below
    writeChanges();
    for (; isStreamed() && m_loaded < played + kRingPackets; ++m_loaded) {
        m_files.read(static_cast<int>(m_loaded % m_take.loopPackets()), slot(m_loaded));
    }
    return m_files.result();
}

void LoopRing::writeChanges() {
    for (; const LoopChange* const change = m_changes.front(); m_changes.drop()) {
        if (m_files.isOpen()) m_files.write(*change);
    }
}

Result<void> LoopRing::close() {
    writeChanges();
    if (m_hasMissedChanges.exchange(false) && m_files.isOpen() && !isStreamed()) {
        for (int packet = 0; packet < m_take.loopPackets(); ++packet) {
            m_files.replace(packet, slot(packet), m_lastLayer);
        }
        for (int packet = m_take.loopPackets(); LoopSlot & end : tail()) {
            m_files.replace(packet++, end, m_lastLayer);
        }
    }
    return m_files.close();
}
