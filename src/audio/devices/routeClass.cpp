#include "audio/devices/routeClass.h"

#include <string_view>

namespace {

struct Rule {
    std::string_view output;
    std::string_view input;  // "" is any
    uint32_t routeClass;
};

// clang-format off
constexpr Rule kRules[] = {  // the first that fits holds
    {"Speaker",                 "MicrophoneBuiltIn", 0},
    {"Headphones",              "MicrophoneBuiltIn", 1},
    {"Headphones",              "MicrophoneWired",   3},
    {"Speaker",                 "USBAudio",          2},
    {"Headphones",              "USBAudio",          2},
    {"USBAudio",                "USBAudio",          2},
    {"SpeakerAndMicrophone",    "",                  0},
    {"HeadphonesAndMicrophone", "",                  1},
    {"HeadsetInOut",            "",                  3},
    {"USB",                     "",                  2},
    {"Headset",                 "",                  4},
    {"Headphone",               "",                  5},
    {"Speaker",                 "",                  6},
    {"ReceiverAndMicrophone",   "",                  7},
};
// clang-format on
constexpr uint32_t kOther = 8;

}  // namespace

uint32_t classifyRoute(const AudioRoute& route, bool otherProgramConnected) {
    if (otherProgramConnected) return 2;
    for (const Rule& rule : kRules) {
        if (rule.output == route.output && (rule.input.empty() || rule.input == route.input)) {
            return rule.routeClass;
        }
    }
    return kOther;
}
