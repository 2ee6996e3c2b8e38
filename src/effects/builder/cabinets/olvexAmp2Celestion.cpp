#include "effects/builder/cabinets/olvexAmp2Celestion.h"

#include <utility>

#include "dsp/math/toInt.h"
#include "effects/builder/cabinets/micCabinetRows.h"

namespace {

std::wstring speakerText(float value) { return olvexAmp2CabCelestion::nameOf(codeIndex(value)); }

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
    if (param == Cabinet && index < olvexAmp2CabCelestion::kSpeakers)
        choice.speaker = index <= 0 ? 10 : index;
    if ((param == Mic1 || param == Mic2) && index >= 1 && index <= kColoured + 1) {
        choice.capture[param == Mic1 ? 0 : 1] = index - 1;
    }
    return choice;
}

void olvexAmp2Celestion::prepare(int param, float value) {
    if (param != Cabinet && param != Back && param != Mic1 && param != Mic2) return;
    const Choice choice = chosenWith(param, value);
    for (std::size_t i = 0; i < m_speakers.size(); ++i) m_speakers[i].prepare(choice.heardBy(i));
}

void olvexAmp2Celestion::apply(int param, float value) {
    if (param != Cabinet && param != Back && param != Mic1 && param != Mic2) {
        return MicCabinet::apply(param, value);
    }
    m_choice = chosenWith(param, value);
    for (std::size_t i = 0; i < m_speakers.size(); ++i) {
        m_speakers[i].loadSpeaker(m_choice.heardBy(i));
    }
    if (param == Mic1 || param == Mic2) {
        const bool isColoured = codeIndex(value) == kColoured + 1;
        m_paths[param == Mic1 ? 0 : 1].microphone.setMicType(isColoured ? kC414B : 0);
    }
    if (param == Mic2) useSecond(codeIndex(value) != 0);
}

void olvexAmp2Celestion::playSpeakers(std::span<float> first, std::span<float> second) noexcept {
    std::copy_n(first.begin(), second.size(), second.begin());
    m_speakers[0].process(first);
    const bool didPlay = std::exchange(m_playsSecond, !second.empty());
    if (!m_playsSecond) return;
    if (!didPlay) m_speakers[1].clear();
    m_speakers[1].process(second);
}

std::wstring olvexAmp2Celestion::getParameterText(int32_t index) {
    // What is chosen beyond a list changes nothing, and a microphone out of use keeps its name.
    if (index == Cabinet) return m_speakers[0].getName();
    if (index == Mic1) return kCaptures[m_choice.capture[0]];
    if (index == Mic2) return kCaptures[m_choice.capture[1]];
    return MicCabinet::getParameterText(index);
}
