#pragma once

/// A SIMD vector: eight neighbouring samples, worked on at once. For the insides of functions
/// marked HOT_LOOP; what they call must be marked LANES_INLINE and take lanes by reference.
using Lanes [[gnu::vector_size(32)]] = float;
/// The same vector for unaligned memory.
using LooseLanes [[gnu::vector_size(32), gnu::aligned(4), gnu::may_alias]] = float;
using LaneOrder [[gnu::vector_size(32)]] = int;
inline constexpr int kLanes = 8;

#define LANES_INLINE [[gnu::always_inline]] inline

LANES_INLINE void loadLanes(const float* from, Lanes& to) noexcept {
    to = *reinterpret_cast<const LooseLanes*>(from);
}
LANES_INLINE void storeLanes(const Lanes& from, float* to) noexcept {
    *reinterpret_cast<LooseLanes*>(to) = from;
}

/// The one-pole recursion y[i] = x[i] + pole * y[i - 1], eight samples at a time. A sample doesn't
/// wait for the one before it: each adds up what the others leave behind.
class DecayLanes {
public:
    LANES_INLINE DecayLanes(float pole, float last) noexcept {
        const float p = pole, p2 = p * p, p4 = p2 * p2;
        m_pole8 = p4 * p4;
        m_by1 = Lanes{0, p, p, p, p, p, p, p};
        m_by2 = Lanes{0, 0, p2, p2, p2, p2, p2, p2};
        m_by4 = Lanes{0, 0, 0, 0, p4, p4, p4, p4};
        m_after = Lanes{p, p2, p2 * p, p4, p4 * p, p4 * p2, p4 * p2 * p, m_pole8};
        m_last = Lanes{} + last;
    }
    /// x becomes y.
    LANES_INLINE void step(Lanes& x) noexcept {
        x += m_by1 * __builtin_shuffle(x, LaneOrder{7, 0, 1, 2, 3, 4, 5, 6});
        x += m_by2 * __builtin_shuffle(x, LaneOrder{6, 7, 0, 1, 2, 3, 4, 5});
        x += m_by4 * __builtin_shuffle(x, LaneOrder{4, 5, 6, 7, 0, 1, 2, 3});
        const Lanes newest = __builtin_shuffle(x, LaneOrder{7, 7, 7, 7, 7, 7, 7, 7});
        x += m_after * m_last;
        m_last = newest + m_pole8 * m_last;
    }
    LANES_INLINE float last() const noexcept { return m_last[0]; }

private:
    Lanes m_by1, m_by2, m_by4;  // what reaches a sample from 1, 2 and 4 before it
    Lanes m_after;              // what is left of the sample before the eight
    Lanes m_last;
    float m_pole8;
};
