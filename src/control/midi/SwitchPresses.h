#pragma once

#include <chrono>
#include <optional>
#include <utility>

/// Tells which messages of a MIDI switch are presses: the one rule for all events that switches
/// fire. A latching switch sends 127 and 0 in turn, one at each press. A momentary one sends 127 at
/// each press, and most send 0 when they are let go. Nothing says which kind it is, but how long it
/// stays down does: no second press comes within 0.2 s, and hardly anyone stands on a switch for
/// 3 s. A lost press is better than a second change of the sound, so a 0 is only a press if the
/// switch has proved to be latching.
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
        if (before < 64) return false;  // a board that was plugged in tells how its switches stand
        const auto held = now - m_downAt;
        if (held < 200ms) learn(false);
        if (held > 3s) learn(true);
        return held >= 200ms && m_isLatching == true;
    }

private:
    /// What is known changes only when two proofs in a row speak against it.
    void learn(bool isLatching) {
        const bool isRepeated = std::exchange(m_lastProof, isLatching) == isLatching;
        if (!m_isLatching || isRepeated) m_isLatching = isLatching;
    }

    int m_value = 0;
    Clock::time_point m_downAt;
    std::optional<bool> m_isLatching, m_lastProof;
};
