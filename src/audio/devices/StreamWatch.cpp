/*
 * Judges by the time between calls and by the errors noted whether a stream has died, and never
 * takes that back.
 */
#include "audio/devices/StreamWatch.h"

#include <utility>

namespace {

using Seconds = std::chrono::duration<double>;

constexpr double kSliceSeconds = 0.1;
constexpr int kSlicesToDie = 5;

}  // namespace

void StreamWatch::noteCall(double periodSeconds, Clock::time_point now) noexcept {
    const double pause = Seconds(now - std::exchange(m_lastCall, now)).count();
    m_hasty = pause < 0.1 * periodSeconds ? m_hasty + 1 : 0;

    m_sliceSeconds += periodSeconds;
    m_allFailed = std::exchange(m_failed, false) && m_allFailed;
    const double passed = Seconds(now - m_sliceStart).count();
    if (passed < kSliceSeconds) return;
    // 0.1 seconds that brought 0.35 seconds of sound are a bad slice; a single good one starts the
    // count anew.
    m_badSlices = m_allFailed || m_sliceSeconds > 3.0 * passed ? m_badSlices + 1 : 0;
    if (m_badSlices >= kSlicesToDie) m_dead = true;
    m_sliceStart = now;
    m_sliceSeconds = 0.0;
    m_allFailed = true;
}
