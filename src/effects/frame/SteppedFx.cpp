/*
 * Cuts each block at the borders of control steps, calling plan at the start of a step and play
 * for the frames up to its end or the block's.
 */
#include "effects/frame/SteppedFx.h"

void SteppedFx::process(const ProcessParam& param) {
    const int32_t channels = std::min<int32_t>(param.iChannels, m_channels);
    processInPlace(param, channels, [&] {
        const std::span left{param.ppOutputs[0], static_cast<std::size_t>(param.iFrames)};
        const std::span right{param.ppOutputs[channels - 1], left.size()};
        for (std::size_t done = 0; done < left.size();) {
            if (m_at == 0) plan();
            const std::size_t frames =
                std::min<std::size_t>(kStepFrames - m_at, left.size() - done);
            play(left.subspan(done, frames),
                 channels > 1 ? right.subspan(done, frames) : std::span<float>{}, m_at);
            // Carries the place within a step into the next block, so a step split between blocks
            // is planned once.
            m_at = (m_at + static_cast<int>(frames)) % kStepFrames;
            done += frames;
        }
    });
}
