#include "app/CpuLoad.h"

#include <ctime>

double CpuLoad::percent() {
    timespec cpu{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &cpu);
    const auto used = std::chrono::seconds(cpu.tv_sec) + std::chrono::nanoseconds(cpu.tv_nsec);
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<double> busy = used - m_used, passed = now - m_at;
    m_used = used;
    m_at = now;
    return passed.count() > 0.0 ? 100.0 * busy.count() / passed.count() : 0.0;
}

std::optional<int> CpuOverload::count(double percent) {
    m_count = percent > 80.0 ? m_count + 1 : 0;
    if (m_count < 4) return {};
    return m_count;
}
