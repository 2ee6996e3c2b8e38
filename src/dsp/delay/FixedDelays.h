#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

/// Delay lines for feedback loops that are worked a block at a time, side by side. Each is as long
/// as its delay: what is heard makes room, in place, for what is written.
template <std::size_t Count>
class FixedDelays {
public:
    static constexpr int32_t kMostFrames = 64;

    /// Main thread: the delays in samples, each at least 1. Clears.
    void resize(const std::array<int32_t, Count>& delays) {
        m_mostFrames = std::min(kMostFrames, *std::ranges::min_element(delays));
        for (std::size_t i = 0; i < Count; ++i) {
            m_lines[i] = {std::vector<float>(static_cast<std::size_t>(delays[i] + kMostFrames)),
                          delays[i], 0};
        }
    }
    void clear() noexcept {
        for (Line& line : m_lines) std::ranges::fill(line.memory, 0.0f);
    }

    /// A block is no longer than this: then nothing in it hears what is written in it.
    int32_t mostFrames() const noexcept { return m_mostFrames; }
    /// Where each line hears the next frames, and where they must be replaced.
    std::array<float*, Count> next(int32_t frames) noexcept {
        std::array<float*, Count> heard;
        for (std::size_t i = 0; i < Count; ++i) {
            Line& line = m_lines[i];
            // Behind the end there is room for what goes round.
            const int32_t round = line.position + frames - line.delay;
            if (round > 0) std::copy_n(line.memory.begin(), round, line.end());
            heard[i] = line.memory.data() + line.position;
        }
        return heard;
    }
    /// After that.
    void advance(int32_t frames) noexcept {
        for (Line& line : m_lines) {
            line.position += frames;
            const int32_t round = line.position - line.delay;
            if (round < 0) continue;
            std::copy_n(line.end(), round, line.memory.begin());
            line.position = round;
        }
    }

private:
    struct Line {
        std::vector<float> memory;
        int32_t delay = 0;
        int32_t position = 0;

        auto end() noexcept { return memory.begin() + delay; }
    };

    std::array<Line, Count> m_lines;
    int32_t m_mostFrames = 0;
};
