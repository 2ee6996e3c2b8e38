#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

/// Tells which messages of a MIDI switch are presses: the one rule for all events that switches
/// fire. A latching switch sends 127 and 0 in turn, one at each press. A momentary one sends 127 at
/// each press, and most send 0 when they are let go. Nothing says which kind it is, but how long it
/// stays down does: hardly any foot stays on it for 3 s, and what was switched on mostly stays on
/// for longer than 1 s. Each such time is a vote, and the latest few decide, so that neither one
/// long press nor one quick change turns the answer round for long. In doubt a 0 is no press: a
/// lost press is better than a second change of the sound.
class SwitchPresses {
public:
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::seconds kLongPress{1};

    /// For every message, in order; `value` is from 0 to 127.
    bool isPress(int value, Clock::time_point now) {
        constexpr int kPressed = 64, kLetGo = 48;  // a pedal may tremble around its middle
        const int before = std::exchange(m_value, value);
        if (value >= kPressed) {
            // Pads and pedals pass through many values on their way down.
            if (m_isDown && before != value) return false;
            m_isDown = true;
            m_downAt = now;
            return true;
        }
        // A board that was plugged in tells how its switches stand.
        if (value >= kLetGo || !std::exchange(m_isDown, false)) return false;
        const auto held = now - m_downAt;
        const int vote = held > 3 * kLongPress ? 1 : held < kLongPress ? -1 : 0;
        m_votesForLatching = std::clamp(m_votesForLatching + vote, -1, 2);
        return m_votesForLatching > 0;
    }

private:
    int m_value = 0;
    bool m_isDown = false;
    Clock::time_point m_downAt;
    int m_votesForLatching = 0;
};
