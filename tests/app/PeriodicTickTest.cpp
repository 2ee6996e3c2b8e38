#include "app/PeriodicTick.h"

#include <gtest/gtest.h>

#include "app/desktop/processCpuUsagePercent.h"
#include "app/meter.h"

TEST(meter, standsWhereThePlayerExpectsIt) {
    constexpr std::pair<float, float> kCases[] = {
        {-1000.0f, 0.0f}, {-60.0f, 0.0f}, {-59.0f, 0.0f},           {-30.0f, 39.0f / 128.0f},
        {0.0f, 1.0f},     {12.0f, 1.0f},  {-3.0f, 118.0f / 128.0f}, {NAN, 0.0f}};
    for (const auto& [db, position] : kCases) {
        EXPECT_FLOAT_EQ(dbToMeterPosition(db), position) << db << " dB";
    }
}

TEST(CpuOverload, countsFromTheFourthTimeInARow) {
    CpuOverload overload;
    std::vector<int> counts;
    for (const int percent : {85, 85, 85, 80, 85, 85, 85, 85, 300, 80, 85}) {
        counts.push_back(overload.count(static_cast<float>(percent)).value_or(0));
    }
    EXPECT_EQ(counts, std::vector({0, 0, 0, 0, 0, 0, 0, 4, 5, 0, 0}));
}

TEST(processCpuUsagePercent, oneBusyThreadTakesOneCore) {
    using namespace std::chrono_literals;
    processCpuUsagePercent();
    const auto end = std::chrono::steady_clock::now() + 100ms;
    while (std::chrono::steady_clock::now() < end) {
    }
    const float percent = processCpuUsagePercent();
    EXPECT_GT(percent, 5.0f);  // others may have been there, too
    EXPECT_LT(percent, 120.0f);
}
