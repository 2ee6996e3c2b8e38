#pragma once

#include <sys/eventfd.h>

#include <algorithm>
#include <span>
#include <utility>

#include "control/midi/MidiParser.h"
#include "core/threads/BoundedQueue.h"

/// Carries packets from a MIDI thread to the main thread, in order, and wakes that.
class MidiInbox {
public:
    explicit MidiInbox(int wakeFd) : m_wakeFd(wakeFd) {}

    /// One thread at a time. Neither waits nor allocates; a packet goes whole or not at all.
    void push(std::span<const uint8_t> packet) noexcept {
        if (packet.empty() || (packet.size() == 1 && packet[0] >= 0xF8)) return;  // clocks
        if ((packet.size() + kRoom - 1) / kRoom > m_queue.capacity() - m_queue.size()) {
            ++lost;
            return;
        }
        while (!packet.empty()) {
            Piece piece{
                {}, static_cast<uint8_t>(std::min(kRoom, packet.size())), packet.size() <= kRoom};
            std::copy_n(packet.begin(), piece.size, piece.bytes);
            packet = packet.subspan(piece.size);
            (void)m_queue.push(piece);
        }
        eventfd_write(m_wakeFd, 1);
    }

    /// Main thread. False when nothing was waiting.
    bool takeOne(const MidiParser::Receiver& receive) {
        const auto piece = m_queue.pop();
        if (!piece) return false;
        m_packet.insert(m_packet.end(), piece->bytes, piece->bytes + piece->size);
        if (piece->isLast) m_parser.parse(std::exchange(m_packet, {}), receive);
        return true;
    }

    /// Packets for which there was no room.
    std::atomic<unsigned> lost = 0;

private:
    static constexpr std::size_t kRoom = 14;
    struct Piece {
        uint8_t bytes[kRoom];
        uint8_t size;
        bool isLast;
    };

    const int m_wakeFd;
    BoundedQueue<Piece> m_queue{8192};
    std::vector<uint8_t> m_packet;
    MidiParser m_parser;
};
