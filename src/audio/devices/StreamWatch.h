#pragma once

#include <atomic>
#include <chrono>

/// Notices that a stream has died although it goes on calling, as it does when its server was
/// killed or its card pulled out: for half a second every call fails, or they come far faster than
/// the clock. A single error is only a dropout, and a short rush only catches up.
class StreamWatch {
public:
    using Clock = std::chrono::steady_clock;

    // The stream's thread.
    void noteCall(double periodSeconds, Clock::time_point now) noexcept;
    void noteError() noexcept { m_failed = true; }
    /// Whether the calls come without a pause, and would take up the processor.
    bool needsBrake() const noexcept { return m_hasty > 32 || m_dead; }

    /// Any thread.
    bool isDead() const noexcept { return m_dead; }

private:
    // Calls are judged by slices of a tenth of a second.
    Clock::time_point m_sliceStart{};
    double m_sliceSeconds = 0.0;  // of sound
    bool m_allFailed = true;
    int m_badSlices = 0;

    Clock::time_point m_lastCall{};
    int m_hasty = 0;
    bool m_failed = false;  // since the last call
    std::atomic<bool> m_dead = false;
};
