#pragma once

#include <chrono>
#include <optional>

/// How busy this process keeps the processor. 100 % is one core.
class CpuLoad {
public:
    /// Since the last call.
    double percent();

private:
    std::chrono::nanoseconds m_used{};
    std::chrono::steady_clock::time_point m_at{};
};

/// Notices when the load stays high.
class CpuOverload {
public:
    /// How often in a row it was above 80 %, from the fourth time on.
    std::optional<int> count(double percent);

private:
    int m_count = 0;
};
