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

    void write(std::span<const float> block) noexcept;
    /// Adds the sound of `delay` samples before the next one to be written, and so on along `out`;
    /// the delay grows by `slope` with each sample. It must be longer than `out` by 2 and keep
    /// within length() - 2.
    void addTo(std::span<float> out, float delay, float slope, float gain) const noexcept;

private:
    std::vector<float> m_samples;
    std::size_t m_next = 0;
    int m_kept = 0;
};
