#pragma once

#include "engine/graph/AudioProcessorGroup.h"
#include "packs/sound/BlockImpl.h"

namespace qk::olvex {

/// The stages that make the sound of a user-built amp or pedal, in their order. It doesn't own
/// them.
class SigPathImpl : public qk::audioprocessor::SerialAudioProcessorGroup {
public:
    SigPathImpl() { Activate(); }

    int GetBlockCount() const noexcept { return static_cast<int>(items().size()); }
    BlockImpl& GetBlock(int index) const {
        return static_cast<BlockImpl&>(*items().at(static_cast<std::size_t>(index)));
    }
    /// All at once: nobody hears half an amp.
    void Reset(const std::vector<qk::audioprocessor::AudioProcessor*>& blocks) {
        change([&](auto& items) { items = blocks; });
    }
    /// Ends the tails of all stages.
    void ResetFx() {
        const ScopeLock held(m_lock);
        for (int i = 0; i < GetBlockCount(); ++i) GetBlock(i).ResetFx();
    }
};

}  // namespace qk::olvex
