#include "effects/delay/lines/EchoLine.h"

#include <cmath>

namespace {
constexpr double kNear = 1e-4;  // samples
// In a step. Here the echoes sound two octaves higher; faster, they would only hiss.
constexpr double kLongestWay = 3.0 * kStepFrames;
constexpr double kSpeedUp = kLongestWay / 14.0;  // from one step to the next
constexpr double kLeadShare = 0.036;  // 20 ms: lest the pitch jumps with each step of a finger
}  // namespace

void EchoLine::setGlide(double share) noexcept { m_kept = std::pow(1.0 - share, kStepFrames); }

double EchoLine::held(double delay) const noexcept {
    return std::min(std::max(kShortest, delay), line().length() - 2.0);
}

bool EchoLine::beginLeap() noexcept {
    if (!m_leaps || isFadingOut() || !m_arrival.hasArrived()) return false;
    m_leaps = false;
    if (m_target == m_goal) return false;
    m_left = m_from + m_slope * kStepFrames;
    m_arrival.startFrom(0.0f);
    return true;
}

void EchoLine::move(double wobble, double sway) noexcept {
    if (isSilent()) {
        m_leaps = false;
        m_arrival.startFrom(1.0f);
    }
    const bool jumps = isSilent() || beginLeap();
    m_arrival.plan();
    if (!m_leaps && !isFadingOut()) m_goal = m_target;
    m_lead += (m_goal - m_lead) * kLeadShare;
    if (jumps || std::abs(m_lead - m_goal) < kNear) m_lead = m_goal;
    const double aim = m_lead + wobble;
    m_way = std::clamp((aim - m_delay) * (1.0 - m_kept), std::max(-kLongestWay, m_way - kSpeedUp),
                       std::min(kLongestWay, m_way + kSpeedUp));
    m_delay += m_way;
    if (jumps || std::abs(m_delay - aim) < kNear) m_delay = aim, m_way = 0.0;
    const double head = held(m_delay + sway);
    m_from = jumps ? head : m_from + m_slope * kStepFrames;
    const double way = head - m_from;
    m_slopeBefore = m_slope;
    m_slope = std::abs(way) < kNear ? 0.0 : way / kStepFrames;
}

int EchoLine::ready(int at, std::size_t wanted) const noexcept {
    double shortest = m_from + std::min(m_slope * at, m_slope * kStepFrames);
    if (!m_arrival.restsAt(1.0f)) shortest = std::min(shortest, m_left);
    return std::min(static_cast<int>(wanted), static_cast<int>(shortest) - 2);
}

void EchoLine::readAt(double share, std::span<float> echoes, int at) const noexcept {
    hear(share, echoes, at);
    scale(echoes, gate(), at);
}

/// As on a real machine, a head that goes along with the tape hears little: it would play the notes
/// as a rumble, which the repeats pile up.
Ramp EchoLine::loudness(double share) const noexcept {
    const auto heard = [share](double slope) noexcept {
        return static_cast<float>(std::min(1.0, 2.0 * std::abs(1.0 - share * slope)));
    };
    Ramp gain;
    gain.startFrom(heard(m_slopeBefore));
    gain.reach(heard(m_slope));
    return gain;
}

void EchoLine::hear(double share, std::span<float> echoes, int at) const noexcept {
    // A delay of one sample is the sample that is being written: so the time is counted here.
    line().readAhead(share * (m_from + m_slope * at) - 1.0, share * m_slope, echoes);
    // At less, it is 1 for every head.
    if (std::max(m_slopeBefore, m_slope) > 0.5) scale(echoes, loudness(share), at);
    if (m_arrival.restsAt(1.0f)) return;
    StepSound before(echoes.size());
    line().readAhead(share * m_left - 1.0, 0.0, before);
    crossfade(echoes, before.data(), m_arrival, at);
}
