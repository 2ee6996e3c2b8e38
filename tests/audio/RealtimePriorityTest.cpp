/*
 * Checks that a RealtimeKeeper gets real-time scheduling for a thread, lets go of it during a long
 * overload and leaves a server's thread alone. Two tests run in a child process, because they
 * change its environment, capabilities or resource limits; the child reports failed expectations
 * through its exit code. In the first, one thread gives up its rights and asks, while another
 * answers in RealtimeKit's name. In the second, a thread overloads itself on purpose.
 */
#include "audio/devices/realtimePriority.h"

#include <dbus/dbus.h>
#include <gtest/gtest.h>
#include <linux/capability.h>
#include <sched.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "SoundServers.h"
#include "core/Free.h"
#include "support/sanitized.h"

namespace {

using namespace std::chrono_literals;
using Clock = RealtimeKeeper::Clock;

constexpr char kName[] = "org.freedesktop.RealtimeKit1";

// Tried on a thread of its own, since the policy would otherwise stay with the calling thread.
const bool isAllowed = [] {
    bool isGiven = false;
    std::jthread([&isGiven] {
        const sched_param wish{1};
        isGiven = sched_setscheduler(0, SCHED_RR, &wish) == 0;
    }).join();
    return isGiven;
}();

// Looks at least once, even with a limit of zero, and once more at the end, so a condition that
// comes true during the last sleep still counts.
template <class Condition>
bool within(std::chrono::milliseconds limit, const Condition& isSo) {
    for (const auto end = Clock::now() + limit; !isSo() && Clock::now() < end;) {
        std::this_thread::sleep_for(1ms);
    }
    return isSo();
}

bool getsRealtime(int32_t thread) {
    RealtimeKeeper keeper;
    keeper.keep(thread, true, Clock::now());
    return within(2s, [thread] { return isRealtimeThread(thread); });
}

/// Does what RealtimeKit does, until `isDone`. Returns the last thread that it was asked for.
int32_t serve(DBusConnection* bus, const std::atomic<bool>& isDone) {
    dbus_uint64_t thread = 0;
    while (!isDone) {
        dbus_connection_read_write(bus, 10);
        const std::unique_ptr<DBusMessage, Free<dbus_message_unref>> call(
            dbus_connection_pop_message(bus));
        if (!call || !dbus_message_is_method_call(call.get(), kName, "MakeThreadRealtime"))
            continue;
        dbus_uint32_t priority = 0;
        dbus_message_get_args(call.get(), nullptr, DBUS_TYPE_UINT64, &thread, DBUS_TYPE_UINT32,
                              &priority, DBUS_TYPE_INVALID);
        const sched_param wish{static_cast<int>(priority)};
        rlimit limit{};
        getrlimit(RLIMIT_RTTIME, &limit);
        // The limit belongs to the whole process, so this thread reads the one that holds for the
        // asking thread too. Without a limit, rlim_max is RLIM_INFINITY, the greatest value, and
        // the answer is a refusal.
        const bool isGiven = priority <= 20 && limit.rlim_max <= 200000 &&
                             sched_setscheduler(static_cast<pid_t>(thread),
                                                SCHED_RR | SCHED_RESET_ON_FORK, &wish) == 0;
        const std::unique_ptr<DBusMessage, Free<dbus_message_unref>> answer(
            isGiven ? dbus_message_new_method_return(call.get())
                    : dbus_message_new_error(call.get(), DBUS_ERROR_ACCESS_DENIED, nullptr));
        dbus_connection_send(bus, answer.get(), nullptr);
        dbus_connection_flush(bus);
    }
    return static_cast<int32_t>(thread);
}

/// The calling thread can no longer raise its own priority, even if root runs the tests.
void becomeOrdinary() {
    __user_cap_header_struct header{_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct none[_LINUX_CAPABILITY_U32S_3]{};
    // Changes the calling thread alone, so the thread that serves the bus keeps its capabilities.
    // Without CAP_SYS_NICE, RLIMIT_RTPRIO would still allow priorities up to its value, hence the
    // zero below.
    syscall(SYS_capset, &header, none);
    constexpr rlimit kNone{0, 0};
    setrlimit(RLIMIT_RTPRIO, &kNone);
}

[[noreturn]] void askRealtimeKit() {
    {
        // The block ends before std::exit(), which doesn't destroy local objects, so that the
        // server's destructor runs.
        const RunningServer bus(kBus);
        setenv("DBUS_SYSTEM_BUS_ADDRESS", getenv("DBUS_SESSION_BUS_ADDRESS"), 1);
        DBusConnection* const kit = dbus_bus_get_private(DBUS_BUS_SYSTEM, nullptr);
        // The name is taken before the thread starts, or its call could find nobody behind it.
        dbus_bus_request_name(kit, kName, 0, nullptr);
        std::atomic<bool> isDone = false;
        int32_t asking = 0;
        std::thread ordinary([&] {
            becomeOrdinary();
            asking = gettid();
            EXPECT_EQ(getsRealtime(asking), isAllowed);
            isDone = true;
        });
        const int32_t asked = serve(kit, isDone);
        ordinary.join();
        EXPECT_EQ(asked, asking);
        dbus_connection_close(kit);
        dbus_connection_unref(kit);
    }
    std::exit(testing::Test::HasFailure());
}

/// Works without a pause, as an overloaded player does.
void work(std::chrono::milliseconds time) {
    const auto end = Clock::now() + time;
    while (Clock::now() < end) continue;
}

[[noreturn]] void overload() {
    // In microseconds of processor time without a blocking call. Past the soft limit the kernel
    // sends SIGXCPU, past the hard one SIGKILL. The first work() below takes 200 ms, five times as
    // long, and the thread has to outlive it.
    constexpr rlimit kLimit{40'000, 40'000};  // as PipeWire's library sets it, but shorter
    setrlimit(RLIMIT_RTTIME, &kLimit);
    std::thread([] {
        RealtimeKeeper keeper;
        const auto now = Clock::now();
        // `later` only moves the time that the keeper is told, while `limit` is really waited for.
        const auto isBack = [&, thread = gettid()](auto later, auto limit) {
            keeper.keep(thread, true, now + later);
            return within(limit, [thread] { return isRealtimeThread(thread); });
        };
        EXPECT_TRUE(isBack(0s, 2s));
        work(200ms);
        EXPECT_TRUE(isRealtimeThread(gettid()));
        work(1200ms);
        EXPECT_FALSE(isRealtimeThread(gettid())) << "it would keep a core to itself";
        EXPECT_FALSE(isBack(10s, 100ms));
        EXPECT_TRUE(isBack(16s, 2s));
        // By default a cancel takes effect at the next cancellation point. work() has none, so the
        // next overload happens while the cancel is pending.
        pthread_cancel(pthread_self());  // as PipeWire's library does while it leaves the server
        work(200ms);
        EXPECT_TRUE(isRealtimeThread(gettid()));
    }).join();
    std::exit(testing::Test::HasFailure());
}

}  // namespace

TEST(RealtimePriority, comesFromRealtimeKitWhereTheThreadMayNotTakeIt) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a process that knows no other bus yet
    EXPECT_EXIT(askRealtimeKit(), testing::ExitedWithCode(0), "");
}

TEST(RealtimePriority, staysAfterAnOverloadAndComesBackAfterALongOne) {
    if (!isAllowed) GTEST_SKIP() << "This machine gives its tests no real-time priority.";
    if (kSanitized) GTEST_SKIP() << "The thread sanitizer holds signals back.";
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(overload(), testing::ExitedWithCode(0), "");
}

TEST(RealtimePriority, ofAServersThreadIsTheServersMatter) {
    std::jthread([] {
        RealtimeKeeper keeper;
        const auto now = Clock::now();
        // 20 seconds is more than the 16 after which the overloaded thread above has its priority
        // back.
        for (const auto later : {0s, 20s}) keeper.keep(gettid(), false, now + later);
        EXPECT_FALSE(within(100ms, [thread = gettid()] { return isRealtimeThread(thread); }));
    });
}
