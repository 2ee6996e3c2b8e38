#pragma once

#include <filesystem>
#include <fstream>

/// How long a thread has waited for a processor, since others had it: what a busy machine adds to
/// any time.
inline double processorWaitMs(const std::filesystem::path& thread = "/proc/thread-self") {
    double ranNs = 0.0, waitedNs = 0.0;
    std::ifstream(thread / "schedstat") >> ranNs >> waitedNs;
    return waitedNs * 1e-6;
}

/// All threads of this program together.
inline double allProcessorWaitMs() {
    double all = 0.0;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        all += processorWaitMs(thread.path());
    }
    return all;
}
