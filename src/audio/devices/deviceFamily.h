#pragma once

#include <cstdint>
#include <string>

/// A number for each family of machines. Old phones and tablets have their own; every other machine
/// is 0, or 2 and 3 for a PC with a narrow or a wide screen.
int32_t platformType(const std::string& machine, int32_t screenWidth);
/// Of this machine.
int32_t platformType();
/// For people, such as "iPad 2G".
const char* platformString(int32_t type);

/// How many frames the sound card is asked for.
int32_t bufferFrames(int32_t platformType, bool ultraLowLatency);
/// Too slow for more than 32,000 Hz.
constexpr bool needsLowRate(int32_t platformType) {
    return platformType == 6 || platformType == 13;
}
