#include "dsp/fir/LiveFir.h"

#include <algorithm>
#include <utility>

#include "dsp/math/smoothStep.h"

namespace {
constexpr int kGlide = 256;           // frames: 6 ms, long enough not to click
constexpr int kLongestListen = 1024;  // a cabinet's whole response; a longer one is faint by then
}  // namespace

void LiveFir::prepare(std::span<const float> taps) {
    m_next = std::make_unique<Convolver>(taps);
    m_isNextReady = true;
}

void LiveFir::apply() noexcept {
    if (!std::exchange(m_isNextReady, false)) return;
    std::swap(m_waiting, m_next);  // what left before waits there until the next prepare
    m_isWaiting = true;
    if (!m_wasHeard) letIn();
}

void LiveFir::applyAfter(std::span<float> past) noexcept {
    if (!std::exchange(m_isNextReady, false)) return;
    if (m_wasHeard) m_next->process(past);
    // A response that was replaced before anybody heard it is not the one to glide from.
    if (m_toGlide == kGlide) std::swap(m_leaving, m_live);
    std::swap(m_waiting, m_next);
    letIn();
    m_toListen = 0;
}

void LiveFir::letIn() noexcept {
    m_isWaiting = false;
    std::swap(m_leaving, m_live);
    std::swap(m_live, m_waiting);
    m_toGlide = m_wasHeard ? kGlide : 0;
    m_toListen = m_wasHeard ? std::min(m_live->length(), kLongestListen) : 0;
}

void LiveFir::clear() noexcept {
    m_wasHeard = false;
    if (m_isWaiting) letIn();
    m_live->clear();
    m_toGlide = 0;
}

void LiveFir::process(std::span<float> block) noexcept {
    m_wasHeard = true;
    if (m_isWaiting && m_toGlide == 0) letIn();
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
        if (m_toListen > 0) {
            --m_toListen;
        } else {
            m_toGlide = std::max(m_toGlide - 1, 0);
        }
        block[i] += (before[i] - block[i]) * smoothStep(static_cast<float>(m_toGlide) / kGlide);
    }
}
