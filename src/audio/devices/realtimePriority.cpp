#include "audio/devices/realtimePriority.h"

#include <sched.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <ctime>
#include <utility>

#include "audio/devices/busMessage.h"
#include "core/threads/deviceThreads.h"

namespace {

using namespace std::chrono_literals;
using Clock = RealtimeKeeper::Clock;

constexpr int kKitsHighest = 20;          // that RealtimeKit gives
constexpr rlim_t kKitsLimitUs = 200'000;  // it only serves programs with this limit
constexpr auto kAskEvery = 15s;
constexpr int kMostWarnings = 20;  // in a row
constexpr auto kInARow = 300ms;    // at most, from one to the next

constinit thread_local int t_warnings = 0;
constinit thread_local Clock::time_point t_lastWarning{};

BusMessage request(int32_t threadId, int wanted) {
    constexpr char kName[] = "org.freedesktop.RealtimeKit1";
    BusMessage message(dbus_message_new_method_call(kName, "/org/freedesktop/RealtimeKit1", kName,
                                                    "MakeThreadRealtime"));
    const auto thread = static_cast<dbus_uint64_t>(threadId);
    const auto priority = static_cast<dbus_uint32_t>(std::min(wanted, kKitsHighest));
    if (message && !dbus_message_append_args(message.get(), DBUS_TYPE_UINT64, &thread,
                                             DBUS_TYPE_UINT32, &priority, DBUS_TYPE_INVALID)) {
        message.reset();
    }
    return message;
}

void onWarning(int);

/// Without a warning, the kernel ends the program at the hard limit. PipeWire's library sets both
/// to the same, and the kernel raises the soft one by a second with each warning.
void warnHalfWay(rlim_t mostUs = RLIM_INFINITY) {
    rlimit limit{};
    getrlimit(RLIMIT_RTTIME, &limit);
    limit.rlim_max = std::min(limit.rlim_max, mostUs);
    if (limit.rlim_max == RLIM_INFINITY) return;
    limit.rlim_cur = limit.rlim_max / 2;
    std::signal(SIGXCPU, onWarning);
    setrlimit(RLIMIT_RTTIME, &limit);
}

/// On the thread that works too long. It calls only what a signal's handler may.
void onWarning(int) {
    const int error = errno;
    const auto now = Clock::now();
    t_warnings = now - std::exchange(t_lastWarning, now) < kInARow ? t_warnings + 1 : 1;
    if (t_warnings > kMostWarnings) {
        t_warnings = 0;
        const sched_param none{};
        sched_setscheduler(0, SCHED_OTHER | SCHED_RESET_ON_FORK, &none);
    }
    warnHalfWay();
    // After any sleep, the kernel counts anew. The C library's would be a cancellation point:
    // PipeWire's library cancels its threads.
    constexpr timespec kPause{0, 1'000'000};
    syscall(SYS_clock_nanosleep, CLOCK_MONOTONIC, 0, &kPause, nullptr);
    errno = error;
}

void askRealtimeKit(int32_t threadId, int priority) {
    DBusConnection* bus = dbus_bus_get(DBUS_BUS_SYSTEM, nullptr);
    if (!bus) return;
    dbus_connection_set_exit_on_disconnect(bus, false);
    warnHalfWay(kKitsLimitUs);
    askBus(bus, request(threadId, priority));
    dbus_connection_unref(bus);
}

/// If the machine's limits or its RealtimeKit allow that. Waits for the bus.
void makeRealtime(int32_t threadId, int priority) {
    const sched_param wish{priority};
    if (sched_setscheduler(threadId, SCHED_FIFO | SCHED_RESET_ON_FORK, &wish) != 0)
        askRealtimeKit(threadId, priority);
}

/// 0 for an ordinary thread.
int priorityOf(int32_t threadId) {
    sched_param now{};
    return sched_getparam(threadId, &now) == 0 ? now.sched_priority : 0;
}

}  // namespace

bool isRealtimeThread(int32_t threadId) { return priorityOf(threadId) > 0; }

void RealtimeKeeper::keep(int32_t threadId, bool isOurs, Clock::time_point now) {
    warnHalfWay();
    if (std::exchange(m_threadId, threadId) != threadId) {
        m_priority = isOurs ? kKitsHighest : 0;
        m_nextRequest = now;
    }
    if (const int priority = priorityOf(threadId)) {
        m_priority = priority;
        m_nextRequest = now + kAskEvery;
    }
    const bool isAsking = m_request.valid() && m_request.wait_for(0s) != std::future_status::ready;
    if (m_priority == 0 || now < m_nextRequest || isAsking) return;
    m_nextRequest = now + kAskEvery;
    std::packaged_task<void()> job(
        [threadId, priority = m_priority] { makeRealtime(threadId, priority); });
    m_request = job.get_future();
    runDeviceJob(std::move(job));
}
