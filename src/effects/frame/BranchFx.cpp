/*
 * Carries up to two stereo branches through a routing effect, 256 frames at a time. Each part is
 * copied into four work buffers, routed there in place within the fades of the bypass switch, and
 * copied out to the channels in use.
 */
#include "effects/frame/BranchFx.h"

unsigned BranchFx::buffersOf(Port port, bool isStereo) noexcept {
    // Bit 0 is A left and bit 2 is B left, so two mono branches give 0101.
    if (port == Port::TwoBranches) return isStereo ? 0b1111 : 0b0101;
    return isStereo || port == Port::AlwaysStereo ? 0b0011 : 0b0001;
}

void BranchFx::process(const ProcessParam& param) {
    if (!m_hasSecondBranch) {
        for (int32_t c = 0; c < param.iChannels; ++c) {
            if (param.ppInputs[c] == param.ppOutputs[c]) continue;
            std::copy_n(param.ppInputs[c], param.iFrames, param.ppOutputs[c]);
        }
        return;
    }
    constexpr auto kMost = static_cast<int32_t>(kLongest);
    // 600 frames run as 256, 256 and 88.
    for (int32_t start = 0; start < param.iFrames; start += kMost) {
        processPart(param, start, std::min(kMost, param.iFrames - start));
    }
}

void BranchFx::processPart(const ProcessParam& param, int32_t start, int32_t frames) noexcept {
    const bool isStereo = param.iChannels > 1;
    const unsigned inputs = buffersOf(m_in, isStereo);
    const unsigned outputs = buffersOf(m_out, isStereo);
    std::array<float*, 4> work;
    Buffers sound;
    for (std::size_t c = 0; c < work.size(); ++c) {
        work[c] = m_work[c].data();
        sound[c] = {work[c], static_cast<std::size_t>(frames)};
        // Reads all inputs before any output is written, which lets them share memory. The shift
        // binds tighter than the mask.
        if (inputs >> c & 1) std::copy_n(param.ppInputs[c] + start, frames, work[c]);
    }
    // Two stereo branches into one give 1111 & 0011 = 0011.
    unsigned written = inputs & outputs;  // switched off, each input goes to its own output
    processBuffersWithBypass(work.data(), work.data(), frames, 4, [&] {
        route(sound, isStereo);
        written = outputs;
    });
    for (std::size_t c = 0; c < work.size(); ++c) {
        if (written >> c & 1) std::copy_n(work[c], frames, param.ppOutputs[c] + start);
    }
}
