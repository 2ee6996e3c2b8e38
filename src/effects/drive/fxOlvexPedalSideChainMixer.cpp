#include "effects/drive/fxOlvexPedalSideChainMixer.h"

#include <array>

#include "dsp/math/inParts.h"
#include "effects/drive/driveParts.h"
#include "effects/frame/rows.h"

namespace {

enum { Mix, Level, Invert };
constexpr ParamRow kParams[] = {
    knobRow("Mix", 0.5f, text::percent),
    knobRow("Level", 0.5f),
    switchRow("Invert", 0.0f),
};

}  // namespace

fxOlvexPedalSideChainMixer::fxOlvexPedalSideChainMixer() : TableFx(kParams) {
    for (OnePoleGlide* gain : {&m_inputGain, &m_sideChainGain}) gain->setShare(0.002f);
    setDefaults();
}

void fxOlvexPedalSideChainMixer::apply(int, float) {
    const float level = splitLevel<50, 12>(knobAt(values(), Level));
    const float share = knobAt(values(), Mix);
    const auto aim = m_wasHeard ? &OnePoleGlide::setTarget : &OnePoleGlide::jumpTo;
    (m_inputGain.*aim)(level * (1.0f - share));
    (m_sideChainGain.*aim)(level * (aboveHalf(value(Invert)) ? -share : share));
}

void fxOlvexPedalSideChainMixer::process(const ProcessParam& param) {
    processInPlace(param, 1, [&] {
        if (!param.ppSideChainInputs) return;
        mix({param.ppOutputs[0], static_cast<std::size_t>(param.iFrames)},
            param.ppSideChainInputs[0]);
    });
}

void fxOlvexPedalSideChainMixer::mix(std::span<float> sound, const float* sideChain) noexcept {
    constexpr std::size_t kChunk = 256;
    m_wasHeard = true;
    inParts<kChunk>(sound, [&](std::span<float> part) {
        std::array<float, kChunk> side;  // read first: it may be the same memory as the sound
        const auto length = static_cast<int32_t>(part.size());
        m_sideChainGain.scale(sideChain, side.data(), length);
        m_inputGain.scale(part.data(), part.data(), length);
        for (std::size_t i = 0; i < part.size(); ++i) part[i] += side[i];
        sideChain += length;
    });
}
