/*
 * Plays calls to a StreamWatch on a made-up clock, so that ten seconds pass without waiting, and
 * compares its verdict at the end of each case.
 */
#include "audio/devices/StreamWatch.h"

#include <gtest/gtest.h>

TEST(StreamWatch, takesOnlyLastingErrorsAndLastingHasteForTheEnd) {
    constexpr double kPeriod = 0.005;
    const struct {
        const char* what;
        double speed;  // of the calls, against the clock
        int failsEvery;
        double seconds;
        bool isDead;
    } kCases[] = {
        {"all is well", 1.0, 0, 10.0, false},   {"dropouts", 1.0, 10, 10.0, false},
        {"catching up", 20.0, 0, 0.3, false},   {"a card pulled out", 20.0, 0, 0.7, true},
        {"a server killed", 1.0, 1, 0.7, true},
    };
    for (const auto& [what, speed, failsEvery, seconds, isDead] : kCases) {
        StreamWatch watch;
        // At speed 20, a period of 5 ms passes in 250 µs, so 0.7 s hold about 2800 calls.
        const auto pause = std::chrono::microseconds(static_cast<int>(1e6 * kPeriod / speed));
        StreamWatch::Clock::time_point now{std::chrono::hours(1)};
        for (int call = 0; call * kPeriod / speed < seconds; ++call) {
            // Zero means no errors, and is tested first to avoid dividing by it.
            if (failsEvery && call % failsEvery == 0) watch.noteError();
            watch.noteCall(kPeriod, now += pause);
        }
        EXPECT_EQ(watch.isDead(), isDead) << what;
    }
}
