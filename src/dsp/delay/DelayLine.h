#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

/// A delay line: a ring buffer of the last samples written. Any delay may be asked for: it is held
/// within the line.
class DelayLine {
public:
    /// Main thread: makes room for this time, and clears.
    void resize(float seconds, float sampleRate) {
        resize(static_cast<int32_t>(std::clamp(seconds * sampleRate, 0.0f, 1e8f)) + 1);
    }
    void resize(int32_t samples) {
        m_length = std::max(4, samples);
        std::size_t room = 8;  // a power of two, so that going round is a mask
        while (room < static_cast<std::size_t>(m_length) + 2) room *= 2;
        m_samples.assign(room, 0.0f);
        m_mask = room - 1;
        m_written = m_clearedAt = 0;
    }
    int32_t length() const noexcept { return m_length; }
    /// At once, whatever the length: what was written before reads as 0 from now on.
    void clear() noexcept { m_clearedAt = m_written; }

    void write(float x) noexcept { m_samples[m_written++ & m_mask] = x; }

    void write(std::span<const float> block) noexcept;

    /// The sample written `delay` samples before the newest one.
    float read(int32_t delay) const noexcept { return at(std::clamp(delay, 0, m_length - 2)); }
    /// Reads a fractional delay with linear interpolation.
    float readLinear(double delay) const noexcept {
        const double held = within(delay);
        const auto whole = static_cast<int32_t>(held);
        const auto share = static_cast<float>(held - whole);
        const float newer = at(whole);
        return newer + share * (at(whole + 1) - newer);
    }

    /// The echo of a block that is not written yet: out[i] sounded `delay + slope * i` samples
    /// before the i-th sample to come, along a straight line. Every delay must be longer than
    /// i + 1 (as long, if it is whole and stands still), and no longer than the line.
    void readAhead(double delay, double slope, std::span<float> out) const noexcept;

    /// `spare.size()` samples in their order, of which the last was written `delay` samples before
    /// the newest one. They lie in the line itself or, where that goes round, in `spare`.
    const float* past(int32_t delay, std::span<float> spare) const noexcept {
        const uint64_t back = static_cast<uint64_t>(delay) + spare.size();
        const std::size_t start = (m_written - back) & m_mask;
        if (back <= m_written - m_clearedAt && start + spare.size() <= m_samples.size()) {
            return &m_samples[start];
        }
        copyPast(delay, spare);
        return spare.data();
    }

private:
    void copyPast(int32_t delay, std::span<float> to) const noexcept;
    /// What isn't a number becomes no delay.
    double within(double delay) const noexcept {
        return std::min(std::max(0.0, delay), static_cast<double>(m_length - 2));
    }
    float at(int32_t delay) const noexcept {
        const auto back = static_cast<uint64_t>(delay) + 1;
        return back <= m_written - m_clearedAt ? m_samples[(m_written - back) & m_mask] : 0.0f;
    }

    std::vector<float> m_samples = std::vector<float>(8, 0.0f);
    uint64_t m_mask = 7;
    uint64_t m_written = 0;    // samples ever
    uint64_t m_clearedAt = 0;  // older ones are forgotten
    int32_t m_length = 4;
};
