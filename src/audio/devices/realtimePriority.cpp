#include "audio/devices/realtimePriority.h"

#include <sched.h>
#include <sys/resource.h>

#include <atomic>
#include <csignal>

#include "audio/devices/busMessage.h"

namespace {

constexpr int kPriority = 20;  // the highest that RealtimeKit gives

BusMessage request(int32_t threadId) {
    constexpr char kName[] = "org.freedesktop.RealtimeKit1";
    BusMessage message(dbus_message_new_method_call(kName, "/org/freedesktop/RealtimeKit1", kName,
                                                    "MakeThreadRealtime"));
    const auto thread = static_cast<dbus_uint64_t>(threadId);
    const dbus_uint32_t priority = kPriority;
    if (message && !dbus_message_append_args(message.get(), DBUS_TYPE_UINT64, &thread,
                                             DBUS_TYPE_UINT32, &priority, DBUS_TYPE_INVALID)) {
        message.reset();
    }
    return message;
}

std::atomic<int32_t> g_thread = 0;

void stepBack(int) {
    const sched_param none{};
    sched_setscheduler(g_thread, SCHED_OTHER | SCHED_RESET_ON_FORK, &none);
}

/// RealtimeKit only serves programs that the kernel ends when they never give way. It warns them
/// half way there: then the thread goes back among the ordinary ones.
void limitRealtimeUse(int32_t threadId) {
    constexpr rlim_t kMicroseconds = 200000;
    g_thread = threadId;
    std::signal(SIGXCPU, stepBack);
    const rlimit limit{kMicroseconds / 2, kMicroseconds};
    setrlimit(RLIMIT_RTTIME, &limit);
}

bool askRealtimeKit(int32_t threadId) {
    DBusConnection* bus = dbus_bus_get(DBUS_BUS_SYSTEM, nullptr);
    if (!bus) return false;
    dbus_connection_set_exit_on_disconnect(bus, false);
    limitRealtimeUse(threadId);
    const BusMessage answer = askBus(bus, request(threadId));
    dbus_connection_unref(bus);
    return answer != nullptr;
}

}  // namespace

bool isRealtimeThread(int32_t threadId) {
    const int policy = sched_getscheduler(threadId);
    return policy >= 0 && (policy & ~SCHED_RESET_ON_FORK) != SCHED_OTHER;
}

bool makeRealtime(int32_t threadId) {
    const sched_param wish{kPriority};
    return sched_setscheduler(threadId, SCHED_FIFO | SCHED_RESET_ON_FORK, &wish) == 0 ||
           askRealtimeKit(threadId);
}
