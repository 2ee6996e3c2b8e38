#include "effects/builder/cabinets/olvexCab.h"

#include "dsp/cabinets/CabSim.h"
#include "dsp/math/inParts.h"
#include "dsp/sampleRate.h"
#include "effects/builder/rows.h"

namespace {

constexpr auto kCodes = makeCodes<30>();
constexpr ParamRow kRows[] = {
    stageList("Cabinet", 0.0f, text::tenths, kCodes).shownAs(classicCabinetText),
    stageSwitch("Condenser", 0.0f),
    stageCentred("Level"),
    stageKnob("Across", 0.0f),
    stageKnob("Up", 0.0f),
    stageKnob("Off Axis", 0.0f),
};
enum Param { Cabinet, Microphone, Level, Across, Up, OffAxis };

}  // namespace

olvexCab::olvexCab() : TableFx(kRows) {
    setDefaults();
    onSampleRateChanged();
}

void olvexCab::onSampleRateChanged() {
    m_microphone.onSampleRateChanged();
    applyAll();
}

void olvexCab::prepare(int param, float value) {
    if (param != Cabinet) return;
    const auto taps = static_cast<std::size_t>(CabSim::usualLength(g_sampleRate));
    if (const auto* const chosen = classicCabinet(value)) m_cabinet.prepare(*chosen, taps);
}

void olvexCab::apply(int param, float value) {
    switch (param) {
        case Cabinet:
            if (const auto* const chosen = classicCabinet(value)) m_cabinet.loadCabinet(*chosen);
            return m_isMiked.choose(!isNoCabinet(m_cabinet.cabinet()));
        case Microphone: return m_microphone.setType(value);
        case Level: return m_microphone.setLevel(value);
        case Across:
        case Up: return m_microphone.setPlace(this->value(Across), this->value(Up));
        case OffAxis: return m_microphone.setOffAxis(value);
    }
}

void olvexCab::run(std::span<float> block) noexcept {
    m_cabinet.process(block);
    inParts<256>(block, [this](std::span<float> part) {
        m_isMiked.process(part, [this](bool isMiked, auto&, std::span<float> sound) noexcept {
            isMiked ? m_microphone.process(sound) : m_microphone.processWithout(sound);
        });
    });
}
