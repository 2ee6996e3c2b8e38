/*
 * Checks how a knob value from 0 to 1 picks a note length and, together with a tempo, a delay in
 * seconds. Two table types must pass the same round trip, each with its own kDivisions as the
 * yardstick. Values beyond either end, and NaN, must still land on a row.
 */
#include "dsp/delay/DelayBPM.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

TEST(DelayBPM, turnsTheKnobIntoNotes) {
    struct Case {
        float value, bpm;
        const wchar_t* text;
        float seconds;
    };
    const DelayBPM delay;
    // At 120 BPM a quarter lasts 0.5 s, so 1/8d is 0.25 * 1.5 = 0.375 s.
    for (const Case& c : {Case{0.0f, 120.0f, L"1/32", 0.0625f},
                          {0.5f, 120.0f, L"1/8d", 0.375f},
                          {0.54f, 120.0f, L"1/4", 0.5f},
                          {0.999f, 60.0f, L"1/2d", 3.0f},
                          {1.0f, 60.0f, L"1/1", 4.0f},
                          {-0.05f, 60.0f, L"1/32", 0.125f}}) {
        EXPECT_EQ(delay.getDivisionText(c.value), c.text);
        EXPECT_FLOAT_EQ(delay.getDelayTime(c.value, c.bpm), c.seconds);
    }
    EXPECT_EQ(OlvexDelayDelayBPM().getDivisionText(0.5f), L"1/8t");
}

TEST(DelayBPM, survivesAPresetAndStaysInItsTable) {
    const auto check = [](const auto& delay) {
        const auto last = delay.kDivisions.size() - 1;
        for (std::size_t i = 0; i <= last; ++i) {
            const double exact = static_cast<double>(i) / static_cast<double>(last);
            // Six decimals turn 1/3 into 0.333333, a little too low, and 2/3 into 0.666667, a
            // little too high; both must still find their own row.
            const auto stored = static_cast<float>(std::round(exact * 1e6) / 1e6);
            EXPECT_EQ(delay.getDivisionText(stored), delay.kDivisions[i].text) << i;
        }
        EXPECT_EQ(delay.getDivisionText(1e9f), L"1/1");
        EXPECT_EQ(delay.getDivisionText(-1e9f), L"1/32");
        EXPECT_EQ(delay.getDivisionText(std::numeric_limits<float>::quiet_NaN()), L"1/32");
    };
    check(DelayBPM());
    check(OlvexDelayDelayBPM());
}

}  // namespace
