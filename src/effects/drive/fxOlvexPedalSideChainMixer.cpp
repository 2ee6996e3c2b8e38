/*
 * Blends the sound of a stage with its side chain, in place. apply turns the three knobs into a
 * pair of gains for m_mix, and process runs the block through it in parts of at most kChunk
 * samples.
 */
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

fxOlvexPedalSideChainMixer::fxOlvexPedalSideChainMixer() : TableFx(kParams) { setDefaults(); }

void fxOlvexPedalSideChainMixer::apply(int, float) {
    const float level = splitLevel<50, 12>(knobAt(values(), Level));
    const float share = knobAt(values(), Mix);
    // The level is divided between the two sounds: at level 1 and Mix 0.25 the gains are 0.25 and
    // 0.75, and Invert turns the first into -0.25.
    m_mix.set(level * (aboveHalf(value(Invert)) ? -share : share), level * (1.0f - share));
}

void fxOlvexPedalSideChainMixer::process(const ProcessParam& param) {
    constexpr std::size_t kChunk = 256;
    processInPlace(param, 1, [&] {
        // The output buffer is left as it stands when there is no side chain.
        if (!param.ppSideChainInputs) return;
        const float* sideChain = param.ppSideChainInputs[0];
        const std::span sound(param.ppOutputs[0], static_cast<std::size_t>(param.iFrames));
        inParts<kChunk>(sound, [&](std::span<float> part) {
            std::array<float, kChunk> side;  // it may be the same memory as the sound
            std::copy_n(sideChain, part.size(), side.begin());
            m_mix.process(part, side.data());
            sideChain += part.size();
        });
    });
}
