#include "effects/builder/cabinets/olvexAmp2Cab.h"

#include "core/text/formatWide.h"
#include "dsp/math/toInt.h"
#include "effects/builder/cabinets/micCabinetRows.h"

namespace {

const ListedCabinet* chosen(float value) {
    const int32_t index = codeIndex(value);
    return listedCabinet(index == 0 ? 1 : index);
}

std::wstring nameText(float value) {
    const ListedCabinet* const cabinet = chosen(value);
    return cabinet ? formatWide(L"%s", cabinet->name) : L"";
}
std::wstring microphoneText(float value) { return olvexAmp2MicSim::nameOf(codeIndex(value)); }

constexpr auto kRows = micCabinetRows({.initialCabinet = 0.001f,
                                       .cabinetName = nameText,
                                       .initialMic2 = 0.0f,
                                       .mutesMic2 = 0.0f,
                                       .microphoneName = microphoneText});

}  // namespace

olvexAmp2Cab::olvexAmp2Cab() : MicCabinet(kRows) {
    setDefaults();
    onSampleRateChanged();
}

void olvexAmp2Cab::setParameter(int32_t index, float value) {
    const bool isNone = index == Cabinet && codeIndex(value) == 0;
    MicCabinet::setParameter(index, isNone ? 0.001f : value);
}

void olvexAmp2Cab::prepare(int param, float value) {
    if (param == Cabinet && chosen(value)) m_cabinet.prepare(*chosen(value));
}

void olvexAmp2Cab::apply(int param, float value) {
    switch (param) {
        case Cabinet:
            if (chosen(value)) m_cabinet.loadCabinet(*chosen(value));
            return;
        case Back: return m_cabinet.setBackType(value > 0.5f);
        case Mic1: return m_paths[0].microphone.setMicType(codeIndex(value));
        case Mic2:
            if (!olvexAmp2MicSim::exists(codeIndex(value))) return;
            useSecond(codeIndex(value) != 0);
            return m_paths[1].microphone.setMicType(codeIndex(value));
        default: MicCabinet::apply(param, value);
    }
}

/// What is chosen beyond a list changes nothing, and so the old names stay.
std::wstring olvexAmp2Cab::getParameterText(int32_t index) {
    switch (index) {
        case Cabinet: return m_cabinet.getName();
        case Mic1: return m_paths[0].microphone.getName();
        case Mic2: return m_paths[1].microphone.getName();
        default: return MicCabinet::getParameterText(index);
    }
}

void olvexAmp2Cab::playSpeakers(std::span<float> first, std::span<float> second) noexcept {
    m_cabinet.process(first);
    std::copy_n(first.begin(), second.size(), second.begin());
}
