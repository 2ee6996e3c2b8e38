#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

#include "core/formats/json.h"

/// Finds control changes, program changes and text commands in packets of MIDI bytes. Only a text
/// may go on in the next packet.
class MidiParser {
public:
    /// Gets "type" ("CC", "PC" or "SE"), "value", and where they apply "channel" and "control".
    using Receiver = std::function<void(const Json::Value&)>;

    void parse(std::span<const uint8_t> packet, const Receiver& receive);

private:
    bool collect(uint8_t byte, const Receiver& receive);

    bool m_receivingSysEx = false;
    std::string m_sysExMessage;
};
