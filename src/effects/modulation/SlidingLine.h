#pragma once

#include <algorithm>
#include <span>
#include <vector>

/// The last samples in a row, for short delays that are read many at a time. (DelayLine serves long
/// ones: it clears at once and never moves its contents.)
class SlidingLine {
public:
    /// Main thread: keeps at least so many samples, and clears.
    void resize(int samples) {
        m_kept = std::max(8, samples);
        m_samples.assign(static_cast<std::size_t>(m_kept) * 2 + 1024, 0.0f);
        m_next = static_cast<std::size_t>(m_kept);
    }
    int length() const noexcept { return m_kept; }
    void clear() noexcept { std::ranges::fill(m_samples, 0.0f); }

    void write(std::span<const float> block) noexcept {
        if (m_next + block.size() > m_samples.size()) {
            const auto kept = m_samples.begin() + static_cast<long>(m_next) - m_kept;
            std::copy_n(kept, m_kept, m_samples.begin());
            m_next = static_cast<std::size_t>(m_kept);
        }
        std::ranges::copy(block, m_samples.begin() + static_cast<long>(m_next));
        m_next += block.size();
    }
    /// Where the next sample goes. The newest one lies before it.
    const float* next() const noexcept { return m_samples.data() + m_next; }

private:
    std::vector<float> m_samples;
    std::size_t m_next = 0;
    int m_kept = 0;
};
