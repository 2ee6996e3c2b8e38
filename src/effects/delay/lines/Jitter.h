#pragma once

#include <random>

/// The uneven run of a tape: a random number of samples for a head to go after, drawn anew every
/// 128 frames. The instances of all channels draw the same numbers.
class Jitter {
public:
    explicit Jitter(unsigned seed = 1) noexcept : m_seed(seed), m_random(seed) {}

    void setRange(float least, float most) noexcept {
        m_least = least;
        m_most = most;
    }
    void restart() noexcept {
        m_random.seed(m_seed);
        m_steps = 0;
    }
    /// Once for each step of kStepFrames.
    double next() noexcept {
        constexpr unsigned kStepsPerDraw = 4;
        if (m_steps++ % kStepsPerDraw == 0) m_share = static_cast<double>(m_random()) / 0x1p31;
        return m_least + m_share * (m_most - m_least);
    }

private:
    unsigned m_seed;
    std::minstd_rand m_random;
    unsigned m_steps = 0;
    double m_share = 0.0;
    float m_least = 8.82f, m_most = 22.05f;
};
