#include "effects/modulation/lines/SlidingLine.h"

#include <cmath>

#include "dsp/math/hotLoop.h"

namespace {

/// Adds the sound between two samples, on a curve through four: it keeps the treble while the
/// delay moves. `t` is the place between at[0] and at[-1].
HOT_LOOP void addBetween(const float* at, float t, float slope, float gain, float* out,
                         int frames) noexcept {
    for (int i = 0; i < frames; ++i) {
        const float x = t + slope * static_cast<float>(i);
        const float a = at[i + 1], b = at[i], c = at[i - 1], d = at[i - 2];
        const float bend = a - 2.5f * b + 2.0f * c - 0.5f * d;
        const float twist = 0.5f * (d - a) + 1.5f * (b - c);
        out[i] += gain * (b + x * (0.5f * (c - a) + x * (bend + x * twist)));
    }
}

/// How many frames a delay that moves by `slope` stays between the same two samples.
int untilNextSample(float t, float slope) noexcept {
    if (std::abs(slope) < 1e-6f) return 1 << 16;
    return static_cast<int>((slope > 0.0f ? 1.0f - t : t) / std::abs(slope)) + 1;
}

}  // namespace

void SlidingLine::write(std::span<const float> block) noexcept {
    if (m_next + block.size() > m_samples.size()) {
        const auto kept = m_samples.begin() + static_cast<long>(m_next) - m_kept;
        std::copy_n(kept, m_kept, m_samples.begin());
        m_next = static_cast<std::size_t>(m_kept);
    }
    std::ranges::copy(block, m_samples.begin() + static_cast<long>(m_next));
    m_next += block.size();
}

void SlidingLine::addTo(std::span<float> out, float delay, float slope, float gain) const noexcept {
    const float* next = m_samples.data() + m_next;
    const int frames = static_cast<int>(out.size());
    // The delay seldom passes a whole sample; in between, neighbours in time are neighbours in
    // memory.
    for (int done = 0; done < frames;) {
        const float whole = std::floor(delay);
        const float t = delay - whole;
        const int run = std::min(frames - done, untilNextSample(t, slope));
        addBetween(next + done - static_cast<int>(whole), t, slope, gain, out.data() + done, run);
        delay += slope * static_cast<float>(run);
        done += run;
    }
}
