#include "effects/builder/cabinets/olvexAmp2CabCelestion.h"

#include <algorithm>
#include <vector>

#include "dsp/cabinets/cabinets.h"

namespace {

// clang-format off
constexpr const wchar_t* kNames[olvexAmp2CabCelestion::kSpeakers] = {
    L"Cab None",
    L"1x12 G12M Greenback",         L"2x12 G12M Greenback",         L"4x12 G12M Greenback",
    L"1x12 G12H-75 Creamback",      L"2x12 G12H-75 Creamback",      L"4x12 G12H-75 Creamback",
    L"1x12 G12M-65 Creamback",      L"2x12 G12M-65 Creamback",      L"4x12 G12M-65 Creamback",
    L"1x12 G12-65",                 L"2x12 G12-65",                 L"4x12 G12-65",
    L"1x12 Vintage 30",             L"2x12 Vintage 30",             L"4x12 Vintage 30",
    L"1x12 Celestion Blue",         L"2x12 Celestion Blue",         L"4x12 Celestion Blue",
    L"1x12 Neo Creamback",          L"2x12 Neo Creamback",          L"4x12 Neo Creamback",
    L"1x12 G12H-150 Redback",       L"2x12 G12H-150 Redback",       L"4x12 G12H-150 Redback",
    L"1x12 G12H Anniversary",       L"2x12 G12H Anniversary",       L"4x12 G12H Anniversary",
    L"1x12 A-Type",                 L"2x12 A-Type",                 L"4x12 A-Type",
    L"1x12 V-Type",                 L"2x12 V-Type",                 L"4x12 V-Type",
    L"1x12 G12T-75",                L"2x12 G12T-75",                L"4x12 G12T-75",
    L"1x12 G12H-55",                L"2x12 G12H-55",                L"4x12 G12H-55",
    L"1x12 Classic Lead 80",        L"2x12 Classic Lead 80",        L"4x12 Classic Lead 80",
    L"1x12 Cel Gold",               L"2x12 Cel Gold",               L"4x12 Cel Gold",
};
// clang-format on

}  // namespace

const wchar_t* olvexAmp2CabCelestion::nameOf(int speaker) noexcept {
    return kNames[std::clamp(speaker, 0, kSpeakers - 1)];
}

void olvexAmp2CabCelestion::prepare(const Capture& capture) {
    constexpr int kMicrophones = 3;
    const int microphone = capture.microphone % kMicrophones;
    std::vector<float> taps;
    for (const float tap : speakerResponse(capture.speaker, capture.closedBack, microphone)) {
        taps.push_back(0.2f * tap);  // the responses are 14 dB hot
    }
    m_response.prepare(taps);
}

void olvexAmp2CabCelestion::loadSpeaker(const Capture& capture) noexcept {
    m_speaker = capture.speaker;
    m_response.apply();
}
