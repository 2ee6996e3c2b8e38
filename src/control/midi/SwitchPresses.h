#pragma once

#include <chrono>
#include <optional>
#include <utility>

/// Tells which messages of a MIDI switch are presses: the one rule for all events that switches
/// fire. A latching switch sends 127 and 0 in turn, one at each press. A momentary one sends 127 at
/// each press, and most send 0 when they are let go. Nothing says which kind it is, but how long it
/// stays down does: no second press comes within 0.2 s, and nobody stands on a switch for 3 s. What
/// lies between is judged by the kind that the switch has proved to be.
class SwitchPresses {
public:
    using Clock = std::chrono::steady_clock;

    /// For every message, in order; `value` is from 0 to 127.
    bool isPress(int value, Clock::time_point now) {
        using namespace std::chrono_literals;
        const int before = std::exchange(m_value, value);
        if (value >= 64) {
            // Pads and pedals pass through many values on their way down.
            if (before >= 64 && before != value) return false;
            m_downAt = now;
            return true;
        }
        if (before == kUnheard) return value == 0;  // a latching one was left on
        if (before < 64) return false;
        const auto held = now - m_downAt;
        if (held < 200ms) m_isLatching = false;
        if (held > 3s) m_isLatching = true;
        return m_isLatching.value_or(held > 500ms);
    }

private:
    static constexpr int kUnheard = -1;

    int m_value = kUnheard;
    Clock::time_point m_downAt;
    std::optional<bool> m_isLatching;
};
