#pragma once

#include <algorithm>
#include <array>

#include "effects/pitch/guitar/GuitarSignalAnalyzer.h"

/// Decides when the level of the guitar has been right for long enough: for four seconds on end,
/// the last four were at least half good and never too loud.
class InputCheck {
public:
    /// The level was of this class for so long.
    void add(GuitarSignalAnalyzer::LevelClass level, float seconds) noexcept {
        for (m_seconds += seconds; m_seconds >= kTickSeconds; m_seconds -= kTickSeconds) {
            m_history[m_at] = level;
            m_at = (m_at + 1) % kTicks;
            const bool isRight =
                std::ranges::count(m_history, GuitarSignalAnalyzer::TooLoud) == 0 &&
                std::ranges::count(m_history, GuitarSignalAnalyzer::Good) >= kTicks / 2;
            m_rightTicks = isRight ? std::min(m_rightTicks + 1, kTicks) : 0;
            m_isPassed = m_isPassed || m_rightTicks == kTicks;
        }
    }
    bool isPassed() const noexcept { return m_isPassed; }

private:
    static constexpr int kTicks = 200;
    static constexpr float kTickSeconds = 4.0f / kTicks;

    std::array<GuitarSignalAnalyzer::LevelClass, kTicks> m_history = {};
    int m_at = 0;
    float m_seconds = 0.0f;  // since the last tick
    int m_rightTicks = 0;
    bool m_isPassed = false;
};
