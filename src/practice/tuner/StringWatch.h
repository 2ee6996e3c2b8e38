#pragma once

#include <array>

#include "practice/tuner/Tuner.h"

/// Tells which readings of the detector come from a string that sounds. The detector's frame is
/// 0.7 s long: after a string was stopped it runs empty, and what is found in it drifts by many
/// cents. So do the first readings after a pluck. Audio thread.
class StringWatch {
public:
    /// After each reading of `tuner`. Below an RMS of `silence` no string sounds.
    void follow(const Tuner& tuner, float silence) noexcept;
    /// The last reading that could be trusted; `isPitch` while the string still sounds.
    const TunerReading& reading() const noexcept { return m_reading; }

private:
    static constexpr int kAttack = 5;  // readings, of 46 ms each
    static constexpr int kFrame = 17;

    std::array<float, 3> m_levels{};  // the newest first
    float m_stoppedBelow = 0.0f;      // hum, and what remains of a stopped string
    int m_wait = kAttack;             // readings that can't be trusted yet
    TunerReading m_reading;
};
