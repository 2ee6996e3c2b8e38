#include "effects/builder/cabinets/olvexCabAMCombine.h"

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"

namespace {

/// A stranger's response may have millions of taps. All are kept, and these are played.
constexpr std::size_t kMostPlayedTaps = 8192;

// clang-format off
enum Param {
    Cabinet, Microphone, Level, Across, Up, OffAxis, Mix, Gain, Bass, Middle, Treble,
    Alone, AloneMix, LowCut, Spare1, HighCut, Spare2, AloneGain, Spare3,
};
constexpr auto kCodes = makeCodes<30>();
constexpr ParamRow kRows[] = {
    stageList("Cabinet", 0, text::tenths, kCodes).shownAs(classicCabinetText),
    stageSwitch("Condenser", 0), stageKnob("Level", 0.4f), stageKnob("Across", 0), stageKnob("Up", 0), stageKnob("Off Axis", 0),
    stageKnob("Mix", 1), stageKnob("Gain", 0), stageKnob("Bass", 0), stageKnob("Middle", 0), stageKnob("Treble", 0),
    stageSwitch("Response Alone", 0), stageKnob("Response Mix", 0), stageKnob("Low Cut", 0), spareRow(0),
    stageKnob("High Cut", 1), spareRow(0), stageKnob("Response Gain", 0), spareRow(0),
};
// clang-format on

}  // namespace

olvexCabAMCombine::olvexCabAMCombine() : TableFx(kRows) {
    setDefaults();
    onSampleRateChanged();
}

void olvexCabAMCombine::onSampleRateChanged() {
    m_microphone.onSampleRateChanged();
    applyAll();
}

void olvexCabAMCombine::prepareBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (dataId != 0 || !m_taps.prepare(data, size)) return;
    m_response.prepare(m_taps.next().first(std::min(m_taps.next().size(), kMostPlayedTaps)));
}

bool olvexCabAMCombine::setBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (dataId != 0 || !data) return false;
    if (!m_taps.isReady()) prepareBinaryData(dataId, data, size);
    if (!m_taps.isReady()) return false;
    m_taps.apply();
    m_response.apply();
    return true;
}

void olvexCabAMCombine::apply(int param, float value) {
    switch (param) {
        case Cabinet:
            if (const auto* const chosen = classicCabinet(value)) m_cabinet = chosen;
            if (m_cabinet->bank == kFilterBank) return m_filters.set(m_cabinet->entry);
            // The response that follows is 14 dB hot.
            return m_filters.setNone(isNoCabinet(*m_cabinet) ? 1.0f : 0.2f);
        case Microphone: return m_microphone.setType(value);
        case Level: return m_microphone.setLevel(value);
        case Across:
        case Up: return m_microphone.setPlace(this->value(Across), this->value(Up));
        case OffAxis: return m_microphone.setOffAxis(value);
        case Mix:
        case Gain:
            return m_all.setShare(turned(this->value(Mix)),
                                  dbToGain(30.0f * turned(this->value(Gain)) - 15.0f));
        case Bass: return m_tone.setBass(value);
        case Middle: return m_tone.setMiddle(value);
        case Treble: return m_tone.setTreble(value);
        case LowCut: return m_cuts.setLow(value);
        case HighCut: return m_cuts.setHigh(value);
        case AloneMix:
        case AloneGain:
            return m_alone.setShare(turned(this->value(AloneMix)),
                                    dbToGain(30.0f * turned(this->value(AloneGain)) - 24.0f));
    }
}

void olvexCabAMCombine::run(std::span<float> block) noexcept {
    const bool isAlone = value(Alone) > 0.5f;
    inParts<256>(block, [this, isAlone](std::span<float> part) {
        // The response is needed in both places, so the sound fades out before it moves.
        m_audible.set(m_isAlone == isAlone);
        if (m_isAlone != isAlone && m_audible.value() < 1e-4f) {
            m_isAlone = isAlone;
            m_response.clear();
            m_audible.set(1.0f);
        }
        runPart(part);
        m_audible.scale(part);
    });
}

void olvexCabAMCombine::runPart(std::span<float> block) noexcept {
    std::array<float, 256> memory;
    const auto before = std::span(memory).first(block.size());
    if (m_isAlone) {
        std::ranges::copy(block, before.begin());
        m_response.process(block);
        m_cuts.process(block);
        m_alone.process(block, before.data());
        std::ranges::copy(block, before.begin());
    } else {
        m_filters.process(block);
        m_microphone.process(block);
        std::ranges::copy(block, before.begin());
        m_response.process(block);
    }
    m_tone.process(block);
    m_all.process(block, before.data());
}
