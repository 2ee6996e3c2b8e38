/*
 * Runs one registry effect as a stage; while that effect rests, Process() returns 0 without
 * touching the buffers.
 */
#include "packs/sound/BlockImpl.h"

#include "core/text/formatWide.h"

namespace qk::olvex {

BlockImpl::BlockImpl(const std::string& key)
    : CFx(&m_descriptor, std::make_unique<DSPLib::MultiChannelFx>(key)),
      m_descriptor(fromUtf8(key)) {}

int BlockImpl::Process(const ProcessBuffers& buffers) noexcept {
    return GetEffect()->isResting() ? 0 : CFx::Process(buffers);
}

}  // namespace qk::olvex
