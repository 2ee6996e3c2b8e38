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

// A single sample, so that one template serves whole lanes and what is left of a block.
LANES_INLINE void loadLanes(const float* from, float& to) noexcept { to = *from; }
LANES_INLINE void storeLanes(float from, float* to) noexcept { *to = from; }

/// The one-pole recursion y[i] = x[i] + pole * y[i - 1], eight samples at a time. A sample doesn't
/// wait for the one before it: each adds up what the others leave behind.
class DecayLanes {
public:
    LANES_INLINE explicit DecayLanes(float pole) noexcept {
        const float pole2 = pole * pole, pole4 = pole2 * pole2;
        m_by1 = pole * Lanes{0, 1, 1, 1, 1, 1, 1, 1};
        m_by2 = pole2 * Lanes{0, 0, 1, 1, 1, 1, 1, 1};
        m_by4 = pole4 * Lanes{0, 0, 0, 0, 1, 1, 1, 1};
        m_after = Lanes{pole};
        ring(m_after);
        m_pole = pole;
        m_pole8 = pole4 * pole4;
    }
    /// x becomes y. All lanes of `last` have the y before these, and then the newest.
    LANES_INLINE void step(Lanes& x, Lanes& last) const noexcept {
        ring(x);
        const Lanes newest = __builtin_shuffle(x, LaneOrder{7, 7, 7, 7, 7, 7, 7, 7});
        x += m_after * last;
        last = newest + m_pole8 * last;
    }
    LANES_INLINE void step(float& x, float& last) const noexcept { last = x += m_pole * last; }

private:
    /// The recursion after silence.
    LANES_INLINE void ring(Lanes& x) const noexcept {
        x += m_by1 * __builtin_shuffle(x, LaneOrder{7, 0, 1, 2, 3, 4, 5, 6});
        x += m_by2 * __builtin_shuffle(x, LaneOrder{6, 7, 0, 1, 2, 3, 4, 5});
        x += m_by4 * __builtin_shuffle(x, LaneOrder{4, 5, 6, 7, 0, 1, 2, 3});
    }

    Lanes m_by1, m_by2, m_by4;  // what reaches a sample from 1, 2 and 4 before it
    Lanes m_after;              // what is left of the sample before the eight
    float m_pole, m_pole8;
};

/// The first-order filter y = b0*x + b1*x1 + pole*y1, eight samples at a time or a single one.
class FirstOrderLanes {
public:
    LANES_INLINE explicit FirstOrderLanes(float b0 = 1.0f, float b1 = 0.0f, float pole = 0.0f,
                                          float x1 = 0.0f, float y1 = 0.0f) noexcept
        : m_decay(pole), m_b0(b0), m_b1(b1), m_before(Lanes{} + x1), m_last(Lanes{} + y1) {}

    /// Keeps what was heard.
    LANES_INLINE void set(float b0, float b1, float pole) noexcept {
        m_decay = DecayLanes(pole);
        m_b0 = b0;
        m_b1 = b1;
    }
    LANES_INLINE void clear() noexcept { m_before = m_last = Lanes{}; }

    /// x becomes y.
    LANES_INLINE void step(Lanes& x) noexcept {
        const Lanes earlier =
            __builtin_shuffle(m_before, x, LaneOrder{7, 8, 9, 10, 11, 12, 13, 14});
        m_before = x;
        x = m_b0 * x + m_b1 * earlier;
        m_decay.step(x, m_last);
    }
    LANES_INLINE void step(float& x) noexcept {
        const float y = m_b0 * x + m_b1 * x1();
        m_before = Lanes{} + x;
        x = y;
        float last = y1();
        m_decay.step(x, last);
        m_last = Lanes{} + last;
    }
    LANES_INLINE float x1() const noexcept { return m_before[7]; }
    LANES_INLINE float y1() const noexcept { return m_last[0]; }

private:
    DecayLanes m_decay;
    float m_b0, m_b1;
    Lanes m_before, m_last;
};
