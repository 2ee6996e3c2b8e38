#pragma once

#include <chrono>
#include <cstdint>
#include <future>

/// Whether the thread of this process goes before all ordinary ones.
bool isRealtimeThread(int32_t threadId);

/// Gives the thread that plays its real-time priority, if the machine's limits or its RealtimeKit
/// allow that, and gives it again when it is lost. A thread that works without a pause for longer
/// than RLIMIT_RTTIME would have the kernel end the program: so it sleeps for a moment before that,
/// and loses its priority for a while if that goes on for seconds. Main thread.
class RealtimeKeeper {
public:
    using Clock = std::chrono::steady_clock;

    /// Called every few dozen milliseconds. One that isn't ours gets back what it had, and no more.
    void keep(int32_t threadId, bool isOurs, Clock::time_point now);

private:
    int32_t m_threadId = 0;
    int m_priority = 0;  // that it should have; 0 is an ordinary one
    Clock::time_point m_nextRequest{};
    std::future<void> m_request;
};
