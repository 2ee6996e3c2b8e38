#pragma once

#include <array>

#include "effects/builder/rows.h"

// The panel of a cabinet before two microphones.

/// What differs between the kinds of cabinet. The names are those in the menus.
struct CabinetChoices {
    float initialCabinet;
    ParamText cabinetName;
    float initialMic2;
    float mutesMic2;
    ParamText microphoneName;
};

namespace micCabinet {

std::wstring backText(float value);
/// Of the fader and the mute of all, of the first and of the second microphone.
std::wstring masterText(float value), mic1Text(float value), mic2Text(float value);
std::wstring masterMuteText(float value), mic1MuteText(float value), mic2MuteText(float value);

inline constexpr auto kCabinetCodes = makeCodes<46>();
inline constexpr auto kMicrophoneCodes = makeCodes<5>();
inline constexpr std::size_t kToldMicrophones = 4;  // the fifth is known to the menu alone

constexpr ParamRow coded(ParamRow row, std::span<const float> range) {
    row.rangeType = 1;
    row.range = range;
    return row;
}
constexpr ParamRow cabinet(const CabinetChoices& choices) {
    return coded(stageList("Cabinet", choices.initialCabinet, choices.cabinetName,
                           std::span(kCabinetCodes).subspan(1)),
                 kCabinetCodes);
}
constexpr ParamRow microphone(const char* label, float initial, ParamText name,
                              std::span<const float> offered) {
    return coded(stageList(label, initial, name, offered),
                 std::span(kMicrophoneCodes).first(kToldMicrophones));
}
constexpr ParamRow twoWay(const char* label, float initial, ParamText text) {
    return coded(stageSwitch(label, initial, text), kUnitRange);
}

}  // namespace micCabinet

constexpr std::array<ParamRow, 16> micCabinetRows(const CabinetChoices& choices) {
    using namespace micCabinet;
    return {{
        cabinet(choices),
        twoWay("Back", 0.0f, backText).withNames(),
        stageKnob("Level", 0.75f, masterText),
        twoWay("Mute", 0.0f, masterMuteText),
        // Only the second one can be out of use.
        microphone("Mic 1", 0.001f, choices.microphoneName, std::span(kMicrophoneCodes).subspan(1))
            .headOfCard("Mic 1"),
        stageKnob("Mic 1 Level", 0.75f, mic1Text).inCard("Mic 1"),
        twoWay("Mic 1 Mute", 0.0f, mic1MuteText).inCard("Mic 1"),
        stageKnob("Mic 1 Across", 0.2f).inCard("Mic 1"),
        stageKnob("Mic 1 Up", 0.5f).inCard("Mic 1"),
        stageKnob("Mic 1 Distance", 0.1f).inCard("Mic 1"),
        microphone("Mic 2", choices.initialMic2, choices.microphoneName, kMicrophoneCodes)
            .headOfCard("Mic 2"),
        stageKnob("Mic 2 Level", 0.75f, mic2Text).inCard("Mic 2"),
        twoWay("Mic 2 Mute", choices.mutesMic2, mic2MuteText).inCard("Mic 2"),
        stageKnob("Mic 2 Across", 0.8f).inCard("Mic 2"),
        stageKnob("Mic 2 Up", 0.5f).inCard("Mic 2"),
        stageKnob("Mic 2 Distance", 0.1f).inCard("Mic 2"),
    }};
}
