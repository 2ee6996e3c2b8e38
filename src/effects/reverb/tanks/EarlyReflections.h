#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

/// The first walls: six echoes close together, which are heard again themselves.
class EarlyReflections {
public:
    static constexpr int kTaps = 6;
    using Taps = std::array<int32_t, kTaps>;

    /// At 44.1 kHz, in samples.
    static constexpr Taps kUsual = {149, 517, 471, 142, 43, 104};
    static constexpr Taps kAtHalfRate = {74, 258, 235, 71, 21, 52};
    /// The same times at the current rate, when `usual` counts samples at 44.1 kHz.
    static Taps atCurrentRate(const Taps& usual = kUsual) noexcept;

    /// Main thread. Delays are at least 8 samples; clears.
    void setTaps(const Taps& delays);
    /// The taps add up to 2.78: from 0.36 on the echoes would grow.
    void setFeedback(float gain) noexcept { m_feedback = gain; }
    void clear() noexcept;
    /// Writes the reflections of `in`, which may be the same memory.
    void process(std::span<const float> in, std::span<float> out) noexcept;

private:
    static constexpr std::size_t kRoom = 2048;

    void makeRoom(std::size_t frames) noexcept;

    Taps m_delays = kUsual;
    float m_feedback = 0.3f;
    std::size_t m_longest = 0;
    std::vector<float> m_line;  // slides: the newest sample is before m_next
    std::size_t m_next = 0;
};
