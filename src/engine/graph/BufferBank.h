#pragma once

#include <algorithm>
#include <array>

#include "core/AutoBuffer.h"
#include "engine/graph/AudioProcessor.h"

/// One buffer a channel, large enough from the start for every block that a device asks for.
class BufferBank : public std::array<AutoBuffer, kMaxChannels> {
public:
    BufferBank() {
        for (AutoBuffer& buffer : *this) buffer.reserve(kUsualFrames);
    }

private:
    static constexpr int32_t kUsualFrames = 256;
};

/// Sizes `to` like `from` and copies the sound.
inline void copyBuffer(const AutoBuffer& from, AutoBuffer& to) noexcept {
    to.resize(from.size);
    std::ranges::copy(from.span(), to.span().begin());
}
