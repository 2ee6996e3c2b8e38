#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

/// Frames of left and right, first in, first out. Only `init` allocates.
class StereoQueue {
public:
    /// Empty, with room for so many frames.
    void init(int32_t frames) {
        m_samples.assign(2 * static_cast<std::size_t>(frames), 0.0f);
        m_count = 0;
    }
    int32_t count() const noexcept { return m_count; }
    int32_t room() const noexcept { return static_cast<int32_t>(m_samples.size() / 2) - m_count; }

    /// The frames in waiting, left and right in turn; behind them is room for more.
    float* front() noexcept { return m_samples.data(); }
    float* end() noexcept { return front() + 2 * m_count; }
    void added(int32_t frames) noexcept { m_count += frames; }
    void drop(int32_t frames) noexcept {
        std::copy(front() + 2 * frames, end(), front());
        m_count -= frames;
    }

private:
    std::vector<float> m_samples;
    int32_t m_count = 0;
};
