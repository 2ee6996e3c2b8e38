#include "packs/sound/BlockImpl.h"

#include "core/text/formatWide.h"

namespace qk::olvex {

BlockImpl::BlockImpl(const std::string& key)
    : CFx(&m_descriptor, std::make_unique<DSPLib::MultiChannelFx>(key)),
      m_descriptor(fromUtf8(key)) {}

int BlockImpl::Process(const ProcessBuffers& buffers) noexcept {
    constexpr int32_t kFadeFrames = 1024;  // longer than a switch needs at any rate
    if (active) {
        m_framesToFade = kFadeFrames;
    } else if (m_framesToFade > 0) {
        m_framesToFade -= buffers.frames();
    } else {
        return 0;
    }
    return CFx::Process(buffers);
}

}  // namespace qk::olvex
