#pragma once

#include <cstdint>
#include <string>

/// Where the sound comes from and goes to: "Speaker", "Headphones", "MicrophoneBuiltIn",
/// "MicrophoneWired", "USBAudio"; "" when there is no device.
struct AudioRoute {
    std::string input;
    std::string output;

    bool operator==(const AudioRoute&) const = default;
};

/// The route class of SystemParam.
uint32_t classifyRoute(const AudioRoute& route, bool otherProgramConnected);

/// Headphones and microphone on one jack: turning one side over keeps the sound of the headphones
/// out of the guitar's input.
constexpr bool leaksIntoInput(uint32_t routeClass) noexcept {
    return routeClass != 0 && routeClass != 2 && routeClass != 5 && routeClass != 6;
}

/// Would howl.
inline bool isBuiltInMicrophoneOnSpeaker(const AudioRoute& route) {
    return route.output == "Speaker" && (route.input.empty() || route.input == "MicrophoneBuiltIn");
}
