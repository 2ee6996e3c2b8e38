#include "effects/builder/cabinets/olvexAmp2Celestion.h"

#include <utility>
#include <vector>

#include "dsp/cabinets/cabinets.h"
#include "dsp/math/toInt.h"
#include "effects/builder/cabinets/micCabinetRows.h"

namespace {

// clang-format off
constexpr const wchar_t* kSpeakers[] = {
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

std::wstring speakerText(float value) {
    const int32_t speaker = codeIndex(value);
    return speaker >= 0 && speaker < std::ssize(kSpeakers) ? kSpeakers[speaker] : L"";
}

/// The captures, and one more made of the first with another colour.
constexpr const wchar_t* kCaptures[] = {L"SM57", L"MD421", L"R121", L"C414"};
constexpr int kColoured = 3;
constexpr int kC414B = 4;  // of olvexAmp2MicSim

std::wstring captureText(float value) {
    const int32_t index = codeIndex(value);
    return index <= 0 ? L"Bypass" : kCaptures[std::min(index - 1, kColoured)];
}

constexpr auto kRows = micCabinetRows({.initialCabinet = 0.01f,
                                       .cabinetName = speakerText,
                                       .initialMic2 = 0.001f,
                                       .mutesMic2 = 1.0f,
                                       .microphoneName = captureText});

std::vector<float> responseOf(int speaker, bool closedBack, int capture) {
    std::vector<float> taps;
    for (const float tap : speakerResponse(speaker, closedBack, capture % kColoured)) {
        taps.push_back(0.2f * tap);  // the responses are 14 dB hot
    }
    return taps;
}

}  // namespace

olvexAmp2Celestion::olvexAmp2Celestion() : MicCabinet(kRows) {
    setDefaults();
    onSampleRateChanged();
}

void olvexAmp2Celestion::setParameter(int32_t index, float value) {
    const bool isNone = index == Cabinet && codeIndex(value) <= 0;
    MicCabinet::setParameter(index, isNone ? 0.01f : value);
}

olvexAmp2Celestion::Choice olvexAmp2Celestion::chosenWith(int param, float value) const noexcept {
    Choice choice = m_choice;
    const int32_t index = codeIndex(value);
    if (param == Back) choice.closedBack = value > 0.5f;
    if (param == Cabinet && index < std::ssize(kSpeakers)) choice.speaker = index <= 0 ? 10 : index;
    if ((param == Mic1 || param == Mic2) && index >= 1 && index <= kColoured + 1) {
        choice.capture[param == Mic1 ? 0 : 1] = index - 1;
    }
    return choice;
}

void olvexAmp2Celestion::prepare(int param, float value) {
    if (param != Cabinet && param != Back && param != Mic1 && param != Mic2) return;
    const Choice choice = chosenWith(param, value);
    for (std::size_t i = 0; i < m_responses.size(); ++i) {
        m_responses[i].prepare(responseOf(choice.speaker, choice.closedBack, choice.capture[i]));
    }
}

void olvexAmp2Celestion::apply(int param, float value) {
    if (param != Cabinet && param != Back && param != Mic1 && param != Mic2) {
        return MicCabinet::apply(param, value);
    }
    m_choice = chosenWith(param, value);
    for (LiveFir& response : m_responses) response.apply();
    if (param == Mic1 || param == Mic2) {
        const bool isColoured = codeIndex(value) == kColoured + 1;
        m_paths[param == Mic1 ? 0 : 1].microphone.setMicType(isColoured ? kC414B : 0);
    }
    if (param == Mic2) useSecond(codeIndex(value) != 0);
}

void olvexAmp2Celestion::playSpeakers(std::span<float> first, std::span<float> second) noexcept {
    std::copy_n(first.begin(), second.size(), second.begin());
    m_responses[0].process(first);
    if (std::exchange(m_playsSecond, !second.empty()) < m_playsSecond) m_responses[1].clear();
    if (m_playsSecond) m_responses[1].process(second);
}

std::wstring olvexAmp2Celestion::getParameterText(int32_t index) {
    // What is chosen beyond a list changes nothing, and a microphone out of use keeps its name.
    if (index == Cabinet) return kSpeakers[m_choice.speaker];
    if (index == Mic1) return kCaptures[m_choice.capture[0]];
    if (index == Mic2) return kCaptures[m_choice.capture[1]];
    return MicCabinet::getParameterText(index);
}
