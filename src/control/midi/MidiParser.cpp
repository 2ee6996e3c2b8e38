#include "control/midi/MidiParser.h"

#include "core/text/formatWide.h"

namespace {
constexpr uint8_t kSysEx = 0xF0, kEndOfSysEx = 0xF7, kFirstRealTime = 0xF8;
constexpr std::size_t kLongestText = 1 << 16;
}  // namespace

void MidiParser::parse(std::span<const uint8_t> packet, const Receiver& receive) {
    const auto isData = [&](std::size_t at) { return at < packet.size() && packet[at] < 0x80; };
    for (std::size_t i = 0; i < packet.size(); ++i) {
        const uint8_t byte = packet[i];
        // A packet that begins with a status ends a text that was cut off: a controller that is
        // unplugged in the middle of one must not make us deaf to all others.
        if (i == 0 && byte >= 0x80 && byte < kEndOfSysEx) m_receivingSysEx = false;
        if (m_receivingSysEx) {
            m_receivingSysEx = collect(byte, receive);
        } else if (byte == kSysEx) {
            m_receivingSysEx = true;
            m_sysExMessage.clear();
        } else if (byte >> 4 == 0xB && isData(i + 1) && isData(i + 2)) {
            receive(jsonObject({{"type", "CC"},
                                {"channel", byte & 15},
                                {"control", packet[i + 1]},
                                {"value", packet[i + 2]}}));
        } else if (byte >> 4 == 0xC && isData(i + 1)) {
            receive(jsonObject({{"type", "PC"}, {"channel", byte & 15}, {"value", packet[i + 1]}}));
        }
    }
}

/// False when the text has ended.
bool MidiParser::collect(uint8_t byte, const Receiver& receive) {
    if (byte >= kFirstRealTime) return true;
    if (byte != kEndOfSysEx) {
        m_sysExMessage += static_cast<char>(byte);
        return m_sysExMessage.size() <= kLongestText;
    }
    if (m_sysExMessage.starts_with("HARVO") && isUtf8(m_sysExMessage)) {
        receive(jsonObject({{"type", "SE"}, {"value", m_sysExMessage}}));
    }
    return false;
}
