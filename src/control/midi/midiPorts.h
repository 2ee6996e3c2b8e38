#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

inline constexpr char kMidiClient[] = "Voxari MIDI";

/// The ports for all controllers, and those of the foot-switch unit.
enum class MidiLine { Common, Unit };
using MidiBytes = std::array<uint8_t, 3>;

/// The ports of the foot-switch unit as "client:port", or empty.
struct UnitPorts {
    std::string source;
    std::string lights;
};

/// What other programs and devices offer.
struct MidiPorts {
    std::vector<std::string> sources;
    std::vector<std::string> destinations;
    bool hasUnit = false;
    unsigned lightsWirings = 0;  // grows whenever the unit's lights were wired anew
    bool operator==(const MidiPorts&) const = default;
};

/// Our own ports, and those that would only echo.
inline bool isNeverWired(const std::string& port) {
    return port.find(kMidiClient) != port.npos || port.find("Midi Through") != port.npos;
}
