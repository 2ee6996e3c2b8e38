#include "effects/delay/lines/EchoLine.h"

#include <cmath>

void EchoLine::setGlide(double share) noexcept { m_kept = std::pow(1.0 - share, kStepFrames); }

double EchoLine::held(double delay) const noexcept {
    return std::min(std::max(kShortest, delay), m_line.length() - 2.0);
}

void EchoLine::plan(double wobble, double sway) noexcept {
    constexpr double kNear = 1e-4;  // samples
    const double aim = m_target + wobble;
    m_delay = aim + (m_delay - aim) * m_kept;
    if (m_silent || std::abs(m_delay - aim) < kNear) m_delay = aim;
    const double head = held(m_delay + sway);
    m_from = m_silent ? head : m_from + m_slope * kStepFrames;
    const double way = head - m_from;
    m_slope = std::abs(way) < kNear ? 0.0 : way / kStepFrames;
}

int EchoLine::ready(int at, std::size_t wanted) const noexcept {
    const double shortest = m_from + std::min(m_slope * at, m_slope * kStepFrames);
    return static_cast<int>(std::min(static_cast<double>(wanted), std::floor(shortest) - 2.0));
}

void EchoLine::read(std::span<float> echoes, int at) const noexcept {
    // A delay of one sample is the sample that is being written: so the time is counted here.
    m_line.readAhead(m_from + m_slope * at - 1.0, m_slope, echoes);
}

void EchoLine::write(std::span<const float> block) noexcept {
    constexpr float kAudible = 1e-6f;
    if (m_silent) {
        m_silent = std::ranges::none_of(block, [](float x) { return std::abs(x) > kAudible; });
    }
    m_line.write(block);
}
