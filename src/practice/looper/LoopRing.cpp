#include "practice/looper/LoopRing.h"

#include <algorithm>
#include <utility>

#include "core/files/files.h"
#include "practice/looper/takeFiles.h"

void LoopRing::rewind(const Take& take) noexcept {
    m_take = take;
    m_played = 0;
    m_loaded = std::min(take.loopPackets, kRingPackets);
}

LoopSlot* LoopRing::current() noexcept {
    if (!isStreamed()) return &slot(position());
    return m_played < m_loaded ? &slot(m_played) : nullptr;
}

Result<void> LoopRing::load(const Take& expected) {
    const auto take = Take::of(takePath());
    if (!take) return Failure{take.error()};
    if (*take != expected) return Failure{"The loop's file has changed."};
    rewind(expected);
    m_file.emplace(takePath(), SampleFile::Mode::Update);
    if (keepUndoIfItFits(m_take)) m_undoFile.emplace(undoPath(), SampleFile::Mode::Update);
    for (int packet = 0; packet < m_loaded; ++packet) read(slot(packet), packet);
    for (int packet = m_take.loopPackets; LoopSlot & end : tail()) read(end, packet++);
    return result();
}

/// Without room for the undo file the loop still plays. The player is told if that matters.
Result<void> LoopRing::attach() {
    if (!m_file) m_file.emplace(takePath(), SampleFile::Mode::Update);
    if (!m_undoFile && copyFile(takePath(), undoPath())) {
        m_undoFile.emplace(undoPath(), SampleFile::Mode::Update);
    }
    return result();
}

Result<void> LoopRing::refill() {
    if (!m_file) return {};
    for (; m_loaded < m_played + kRingPackets; ++m_loaded) {
        const int64_t next = m_loaded;
        writeBack(slot(next), static_cast<int>((next - kRingPackets) % m_take.loopPackets));
        read(slot(next), static_cast<int>(next % m_take.loopPackets));
    }
    return result();
}

Result<void> LoopRing::close(UndoRest rest) {
    if (!m_file) return {};
    const int length = m_take.loopPackets;
    for (int64_t at = m_loaded - std::min(length, kRingPackets); at < m_loaded; ++at) {
        writeBack(slot(at), static_cast<int>(at % length));
    }
    for (int packet = length; LoopSlot & end : tail()) writeBack(end, packet++);
    for (int done = 0; done < rest.count && m_undoFile && result(); ++done) {
        const int64_t offset = offsetOfPacket((rest.from + done) % length);
        Packet packet;
        m_undoFile->read(offset, packet);
        if (result()) m_file->write(offset, packet);
    }
    const auto closed = result();
    m_file.reset();
    m_undoFile.reset();
    if (std::exchange(m_hasLostUndo, false) && closed) {
        return Failure{"The undo file could not be written: the overdub can't be undone."};
    }
    return closed;
}

void LoopRing::read(LoopSlot& into, int packet) {
    Packet sound;
    m_file->read(offsetOfPacket(packet), sound);
    into.hold(sound);
    if (m_undoFile) m_undoFile->read(offsetOfPacket(packet), into.undo);
}

/// The undo copy goes first: a crash between the two loses nothing that was there.
void LoopRing::writeBack(LoopSlot& from, int packet) {
    if (from.isUndoChanged && m_undoFile) m_undoFile->write(offsetOfPacket(packet), from.undo);
    if (from.isChanged) m_file->write(offsetOfPacket(packet), from.sound);
    m_hasLostUndo |= from.isChanged && !m_undoFile;
}

Result<void> LoopRing::result() const {
    return m_undoFile && m_file->result() ? m_undoFile->result() : m_file->result();
}
