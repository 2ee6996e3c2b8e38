#include "practice/tuner/StringWatch.h"

#include <algorithm>

void StringWatch::follow(const Tuner& tuner, float silence) noexcept {
    const float level = tuner.level();
    if (tuner.wasStruck()) {
        // What stayed level after the last string was stopped is hum, and lies under this one, too.
        const bool isHum = m_levels[0] < m_stoppedBelow && m_levels[0] > 0.7f * m_levels[1];
        m_stoppedBelow = isHum ? 1.4f * m_levels[0] : 0.0f;
        m_levels.fill(level);
        m_wait = kAttack;
        return;
    }
    const float lately = std::ranges::max(m_levels);
    const bool isFalling = level < 0.7f * m_levels[0];  // a hand may be on its way
    std::shift_right(m_levels.begin(), m_levels.end(), 1);
    m_levels[0] = level;

    // No string that rings loses 9 dB in a seventh of a second.
    const bool isStopped = level < 0.35f * lately;
    if (isStopped) m_stoppedBelow = std::max(m_stoppedBelow, 0.1f * lately);
    if (isStopped || level < std::max(silence, m_stoppedBelow)) {
        m_reading.isPitch = false;
        m_wait = std::max(m_wait, isStopped ? kFrame : kAttack);
    } else if (m_wait > 0) {
        --m_wait;
    } else if (!tuner.reading().isPitch) {
        m_reading.isPitch = false;
    } else if (!isFalling) {
        m_reading = tuner.reading();
    }
}
