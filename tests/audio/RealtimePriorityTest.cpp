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

namespace {

constexpr char kName[] = "org.freedesktop.RealtimeKit1";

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
    syscall(SYS_capset, &header, none);
    constexpr rlimit kNone{0, 0};
    setrlimit(RLIMIT_RTPRIO, &kNone);
}

[[noreturn]] void askRealtimeKit() {
    {
        const RunningServer bus(kBus);
        setenv("DBUS_SYSTEM_BUS_ADDRESS", getenv("DBUS_SESSION_BUS_ADDRESS"), 1);
        DBusConnection* const kit = dbus_bus_get_private(DBUS_BUS_SYSTEM, nullptr);
        dbus_bus_request_name(kit, kName, 0, nullptr);
        std::atomic<bool> isDone = false;
        int32_t asking = 0;
        std::thread ordinary([&] {
            becomeOrdinary();
            asking = gettid();
            const bool isMade = makeRealtime(asking);
            EXPECT_EQ(isMade, isRealtimeThread(asking));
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

}  // namespace

TEST(RealtimePriority, isWhatTheThreadThenHas) {
    constexpr int32_t kNoThread = -1;
    const std::jthread ofItsOwn([] {
        for (const int32_t thread : {gettid(), kNoThread}) {
            const bool isMade = makeRealtime(thread);
            EXPECT_EQ(isMade, isRealtimeThread(thread)) << thread;
        }
    });
}

TEST(RealtimePriority, comesFromRealtimeKitWhereTheThreadMayNotTakeIt) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a process that knows no other bus yet
    EXPECT_EXIT(askRealtimeKit(), testing::ExitedWithCode(0), "");
}
