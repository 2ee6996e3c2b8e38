/*
 * Finds the class of a route in a table that is searched from the top, so a row without an input
 * has to stand below the rows for the same output that name one.
 */
#include "audio/devices/routeClass.h"

#include <string_view>

namespace {

using enum RouteClass;

struct Rule {
    std::string_view output;
    std::string_view input;  // "" is any
    RouteClass routeClass;
};

// clang-format off
constexpr Rule kRules[] = {  // the first that fits holds
    {"Speaker",                 "MicrophoneBuiltIn", BuiltIn},
    {"Headphones",              "MicrophoneBuiltIn", HeadphonesAndBuiltIn},
    {"Headphones",              "MicrophoneWired",   HeadphonesWithMicrophone},
    {"Speaker",                 "USBAudio",          Usb},
    {"Headphones",              "USBAudio",          Usb},
    {"USBAudio",                "USBAudio",          Usb},
    {"SpeakerAndMicrophone",    "",                  BuiltIn},
    {"HeadphonesAndMicrophone", "",                  HeadphonesAndBuiltIn},
    {"HeadsetInOut",            "",                  HeadphonesWithMicrophone},
    {"USB",                     "",                  Usb},
    {"Headset",                 "",                  Headset},
    {"Headphone",               "",                  Headphone},
    {"Speaker",                 "",                  Speaker},
    {"ReceiverAndMicrophone",   "",                  Receiver},
};
// clang-format on

}  // namespace

RouteClass classifyRoute(const AudioRoute& route, bool otherProgramConnected) {
    if (otherProgramConnected) return Usb;
    for (const Rule& rule : kRules) {
        // "Speaker" with "USBAudio" stops at its own row and is Usb; "Speaker" with no input
        // passes both rows that name one and ends at Speaker.
        if (rule.output == route.output && (rule.input.empty() || rule.input == route.input)) {
            return rule.routeClass;
        }
    }
    // "Headphones" without an input gets here, as none of its rows takes any input. leaksIntoInput
    // counts this class as leaking.
    return Other;
}
