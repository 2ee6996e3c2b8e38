#pragma once

#include <string>

#include "engine/graph/SystemParam.h"

/// Where the sound comes from and goes to: "Speaker", "Headphones", "MicrophoneBuiltIn",
/// "MicrophoneWired", "USBAudio"; "" when there is no device.
struct AudioRoute {
    std::string input;
    std::string output;

    bool operator==(const AudioRoute&) const = default;
};

RouteClass classifyRoute(const AudioRoute& route, bool otherProgramConnected);

/// Headphones and microphone on one jack: turning one side over keeps the sound of the headphones
/// out of the guitar's input.
constexpr bool leaksIntoInput(RouteClass routeClass) noexcept {
    using enum RouteClass;
    return routeClass != BuiltIn && routeClass != Usb && routeClass != Headphone &&
           routeClass != Speaker;
}

/// Would howl.
inline bool isBuiltInMicrophoneOnSpeaker(const AudioRoute& route) {
    return route.output == "Speaker" && (route.input.empty() || route.input == "MicrophoneBuiltIn");
}
