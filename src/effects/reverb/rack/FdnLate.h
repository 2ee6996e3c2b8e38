#pragma once

#include <array>
#include <cstdint>
#include <vector>

/// The late part of a reverb: twelve lines whose sounds are mixed into each other again and again.
/// A filter in each makes low and high frequencies die away in their own time.
class FdnLate {
public:
    static constexpr int kLines = 12;
    /// Shorter than the shortest line at any rate.
    static constexpr int32_t kMostFrames = 64;

    struct Decay {
        double lowSeconds, highSeconds;  // until 60 dB are gone
        double crossoverHz;
    };

    /// Main thread: the lengths for the current rate. Clears.
    void tune();
    void clear() noexcept;
    void setDecay(const Decay& decay) noexcept;

    /// At most kMostFrames. `out` may be the same memory as `in`.
    void process(const float* in, float* out, int32_t frames) noexcept;

private:
    using Block = std::array<float, kMostFrames>;

    /// As long as its delay: what is heard makes room for what comes next.
    struct Line {
        std::vector<float> memory;  // with some to spare, so that whole lanes can be read
        int32_t length = 0;
        int32_t position = 0;
        // y = b0*x + b1*x1 + pole*y1
        float b0 = 0.0f, b1 = 0.0f, pole = 0.0f;
        float x1 = 0.0f, y1 = 0.0f;
    };

    /// No line goes round within these frames.
    void playStraight(const float* in, float* out, int32_t frames) noexcept;

    std::array<Line, kLines> m_lines;
};
