/*
 * Holds the block operations of the ring buffer. Positions are running counts of samples, masked
 * just when memory is touched, and what lies before m_clearedAt counts as silence, so the old
 * samples needn't be erased. readAhead() picks the cheapest loop that is right for the stretch it
 * reads: silence, a straight run, a run that goes round, or sample by sample across the point of
 * clearing.
 */
#include "dsp/delay/DelayLine.h"

#include <cmath>

#include "dsp/math/hotLoop.h"

namespace {

/// A delay that stays between the same two whole numbers: `share + drift * i` of the way from each
/// sample to the next.
HOT_LOOP void readStraight(const float* samples, float share, float drift, float* out,
                           int frames) noexcept {
    for (int i = 0; i < frames; ++i) {
        const float way = share + drift * static_cast<float>(i);
        // Reads samples[frames] as well, one past the block, so the caller must leave room for it.
        out[i] = samples[i] + way * (samples[i + 1] - samples[i]);
    }
}

/// out[i] is the sound at `first + step * i` samples after samples[base], which goes round.
HOT_LOOP void readRound(const float* samples, uint32_t mask, uint32_t base, float first, float step,
                        float* out, int frames) noexcept {
    for (int i = 0; i < frames; ++i) {
        const float at = first + step * static_cast<float>(i);
        // `at` is never negative here, so the cast rounds down.
        const int whole = static_cast<int>(at);
        const uint32_t older = base + static_cast<uint32_t>(whole);
        const float from = samples[older & mask];
        out[i] = from + (at - static_cast<float>(whole)) * (samples[(older + 1) & mask] - from);
    }
}

}  // namespace

void DelayLine::write(std::span<const float> block) noexcept {
    const std::size_t start = m_written & m_mask;
    // The block may not be longer than the ring: the rest is copied to the start in one go.
    const std::size_t fits = std::min(block.size(), m_samples.size() - start);
    std::copy_n(block.begin(), fits, m_samples.begin() + static_cast<std::ptrdiff_t>(start));
    std::ranges::copy(block.subspan(fits), m_samples.begin());
    m_written += block.size();
}

void DelayLine::copyPast(int32_t delay, std::span<float> to) const noexcept {
    if (static_cast<uint64_t>(delay) >= m_written - m_clearedAt) {
        std::ranges::fill(to, 0.0f);
        return;
    }
    // Counts down to `delay`, so the oldest sample comes first: for 3 samples and no delay it
    // reads 2, 1, 0.
    auto back = delay + static_cast<int32_t>(to.size());
    for (float& sample : to) sample = at(--back);
}

void DelayLine::readAhead(double delay, double slope, std::span<float> out) const noexcept {
    // `out` must not be empty, or size() - 1 wraps.
    const auto last = static_cast<double>(out.size() - 1);
    // Time moves on by one sample a frame while the delay grows by `slope`.
    const double step = 1.0 - slope;
    const double first = -delay;  // counted from the next sample to be written
    const double oldest = std::floor(std::min(first, first + step * last));
    // One more, for the newer neighbour that the interpolation reads.
    const double newest = std::max(first, first + step * last) + 1.0;
    const auto heard = static_cast<double>(m_written - m_clearedAt);
    if (newest < -heard) {
        std::ranges::fill(out, 0.0f);
    } else if (oldest >= -heard) {
        const uint64_t base = m_written + static_cast<uint64_t>(static_cast<int64_t>(oldest));
        const std::size_t start = base & m_mask;
        // A delay of 100.25 that stands still gives first -100.25, oldest -101 and a share of
        // 0.75.
        const double share = first - oldest, lastShare = share - slope * last;
        const bool isStraight = share <= 1.0 && lastShare >= 0.0 && lastShare <= 1.0;
        // Strictly less, because readStraight() touches one sample past the block.
        if (isStraight && start + out.size() < m_samples.size()) {
            return readStraight(&m_samples[start], static_cast<float>(share),
                                static_cast<float>(-slope), out.data(),
                                static_cast<int>(out.size()));
        }
        // Positions count from `base`, which keeps them small enough for a float to hold their
        // fraction.
        readRound(m_samples.data(), static_cast<uint32_t>(m_mask), static_cast<uint32_t>(base),
                  static_cast<float>(first - oldest), static_cast<float>(step), out.data(),
                  static_cast<int>(out.size()));
    } else {
        for (std::size_t i = 0; i < out.size(); ++i) {
            // readLinear() counts from the newest sample, not from the next one, hence the 1. It
            // gives 0 for what was cleared.
            out[i] = readLinear(-(first + step * static_cast<double>(i)) - 1.0);
        }
    }
}
