/*
 * Six delayed copies of one line are weighted and summed; the sum is the output and, scaled by the
 * feedback, also goes back into the line with the input. The line is a straight piece of memory
 * without wrapping: new samples are appended until it is full, then the part still needed moves to
 * the front. `setTaps` must come before `process`, as it gives the line its memory.
 */
#include "effects/reverb/tanks/EarlyReflections.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"
#include "dsp/sampleRate.h"

namespace {

// With the usual feedback of 0.3, the loop's gain is at most 0.3 * 2.78, about 0.83.
constexpr float kWeights[EarlyReflections::kTaps] = {0.490154f, 0.48868f,  0.47646f,
                                                     0.463416f, 0.439657f, 0.424322f};

/// No tap is shorter than the lanes are wide, so that eight samples don't need each other.
HOT_LOOP void reflect(const int32_t* delays, float feedback, const float* in, float* line,
                      float* out, int frames) noexcept {
    int i = 0;
    for (; i + kLanes <= frames; i += kLanes) {
        Lanes sum = {};
        for (int tap = 0; tap < EarlyReflections::kTaps; ++tap) {
            Lanes heard;
            loadLanes(line + i - delays[tap], heard);
            sum += kWeights[tap] * heard;
        }
        Lanes x;
        loadLanes(in + i, x);
        storeLanes(x + feedback * sum, line + i);
        storeLanes(sum, out + i);
    }
    for (; i < frames; ++i) {
        float sum = 0.0f;
        for (int tap = 0; tap < EarlyReflections::kTaps; ++tap) {
            sum += kWeights[tap] * line[i - delays[tap]];
        }
        line[i] = in[i] + feedback * sum;
        out[i] = sum;
    }
}

}  // namespace

EarlyReflections::Taps EarlyReflections::atCurrentRate(const Taps& usual) noexcept {
    Taps delays;
    std::ranges::transform(usual, delays.begin(), [](int32_t delay) {
        // Cut off, not rounded: at 48 kHz, 43 samples become 46.8 and so 46.
        return static_cast<int32_t>(static_cast<float>(delay) * g_sampleRate / 44100.0);
    });
    return delays;
}

void EarlyReflections::setTaps(const Taps& delays) {
    std::ranges::transform(delays, m_delays.begin(), [](int32_t d) { return std::max(kLanes, d); });
    m_longest = static_cast<std::size_t>(*std::ranges::max_element(m_delays));
    m_line.assign(m_longest + kRoom, 0.0f);
    // Starts behind a full stretch of silence, so that even the longest tap reads inside the line
    // from the first sample on.
    m_next = m_longest;
}

void EarlyReflections::clear() noexcept { std::ranges::fill(m_line, 0.0f); }

void EarlyReflections::makeRoom(std::size_t frames) noexcept {
    if (m_next + frames <= m_line.size()) return;
    // The longest tap looks back no further than this. As `frames` is at most kRoom, the new
    // samples fit behind it, and copying towards the front is sound even where both stretches
    // overlap.
    const auto kept = m_line.begin() + static_cast<std::ptrdiff_t>(m_next - m_longest);
    std::copy_n(kept, m_longest, m_line.begin());
    m_next = m_longest;
}

void EarlyReflections::process(std::span<const float> in, std::span<float> out) noexcept {
    while (!in.empty()) {
        const std::size_t frames = std::min(in.size(), kRoom);
        makeRoom(frames);
        reflect(m_delays.data(), m_feedback, in.data(), m_line.data() + m_next, out.data(),
                static_cast<int>(frames));
        m_next += frames;
        in = in.subspan(frames);
        out = out.subspan(frames);
    }
}
