#pragma once

#include <cstdint>
#include <span>

#include "engine/graph/AudioProcessor.h"

/// The sound of one callback, a buffer for each channel: the input when it comes in, the output
/// when it goes out.
struct SoundBlock {
    std::span<float* const> channels;
    int32_t frames = 0;
    AudioTimeStamp time;
};

/// Makes the output from the input, in place, on the audio thread.
class ProcessBlock {
public:
    virtual ~ProcessBlock() = default;
    virtual void process(const SoundBlock& block) noexcept = 0;
};
