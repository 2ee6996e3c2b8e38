#pragma once

#include "engine/chain/CFx.h"
#include "engine/chain/FxDescriptor.h"

namespace qk::olvex {

/// One stage of an amp or a pedal that a player built: any effect of the registry, on one channel.
class BlockImpl : public CFx {
public:
    /// Throws std::invalid_argument, "invalid fxid", for a key that the registry doesn't know.
    explicit BlockImpl(const std::string& key);

    /// Leaves the sound alone once it is off.
    int Process(const ProcessBuffers& buffers) noexcept override;

private:
    FxDescriptor m_descriptor;
};

}  // namespace qk::olvex
