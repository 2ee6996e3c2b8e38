#include "dsp/fir/LiveFir.h"

#include <algorithm>
#include <utility>

namespace {
constexpr int kGlide = 256;  // frames: 6 ms, long enough not to click
}

void LiveFir::prepare(std::span<const float> taps) {
    m_next = std::make_unique<Convolver>(taps);
    m_isNextReady = true;
}

void LiveFir::apply() noexcept {
    if (!std::exchange(m_isNextReady, false)) return;
    std::swap(m_leaving, m_live);
    std::swap(m_live, m_next);  // what left before waits there until the next prepare
    m_toGlide = m_wasHeard ? kGlide : 0;
}

void LiveFir::applyAfter(std::span<float> past) noexcept {
    if (!m_isNextReady) return;
    if (m_wasHeard) m_next->process(past);
    // A response that was replaced before anybody heard it is not the one to glide from.
    if (m_toGlide == kGlide) std::swap(m_leaving, m_live);
    apply();
}

void LiveFir::clear() noexcept {
    m_live->clear();
    m_toGlide = 0;
    m_wasHeard = false;
}

void LiveFir::process(std::span<float> block) noexcept {
    m_wasHeard = true;
    while (m_toGlide > 0 && !block.empty()) {
        const auto part = block.first(std::min<std::size_t>(block.size(), Convolver::kPartition));
        glide(part);
        block = block.subspan(part.size());
    }
    m_live->process(block);
}

void LiveFir::glide(std::span<float> block) noexcept {
    Convolver::Partition before;
    m_leaving->process(block.data(), before.data(), static_cast<int>(block.size()));
    m_live->process(block);
    for (std::size_t i = 0; i < block.size(); ++i) {
        m_toGlide = std::max(m_toGlide - 1, 0);
        const float left = static_cast<float>(m_toGlide) / kGlide;
        block[i] += (before[i] - block[i]) * left * left * (3.0f - 2.0f * left);  // no corners
    }
}
