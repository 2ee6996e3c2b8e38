#pragma once

#include <filesystem>
#include <fstream>

/// How long this program's threads have waited in all for a processor, since others had it: what a
/// busy machine adds to any time.
inline double processorWaitMs() {
    double all = 0.0;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        double ranNs = 0.0, waitedNs = 0.0;
        std::ifstream(thread.path() / "schedstat") >> ranNs >> waitedNs;
        all += waitedNs * 1e-6;
    }
    return all;
}
