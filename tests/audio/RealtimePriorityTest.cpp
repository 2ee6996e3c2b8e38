#include "audio/devices/realtimePriority.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

TEST(RealtimePriority, isWhatTheThreadThenHas) {
    constexpr int32_t kNoThread = -1;
    const std::jthread ofItsOwn([] {
        for (const int32_t thread : {gettid(), kNoThread}) {
            const bool isMade = makeRealtime(thread);
            EXPECT_EQ(isMade, isRealtimeThread(thread)) << thread;
        }
    });
}
