/*
 * Compares a clock of processor time and one of elapsed time with their readings at the previous
 * call, kept in statics. The first call measures from zero.
 */
#include "app/desktop/processCpuUsagePercent.h"

#include <ctime>
#include <utility>

namespace {

double secondsOf(clockid_t clock) {
    timespec time{};
    if (clock_gettime(clock, &time) != 0) return -1.0;
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

}  // namespace

float processCpuUsagePercent() {
    static double lastUsed = 0.0;
    static double lastNow = 0.0;
    const double used = secondsOf(CLOCK_PROCESS_CPUTIME_ID);
    const double now = secondsOf(CLOCK_MONOTONIC);
    const double passed = now - std::exchange(lastNow, now);
    const double worked = used - std::exchange(lastUsed, used);
    if (used < 0.0 || now < 0.0 || passed <= 0.0) return -1.0f;
    // Two threads busy throughout half a second give 100 * 1.0 / 0.5 = 200.
    return static_cast<float>(100.0 * worked / passed);
}
