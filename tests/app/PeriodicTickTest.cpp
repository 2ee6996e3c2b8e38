#include "app/PeriodicTick.h"

#include <gtest/gtest.h>

#include <chrono>
#include <ctime>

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
    processCpuUsagePercent();
    const auto begin = std::chrono::steady_clock::now();
    const std::clock_t worked = std::clock();
    while (std::clock() - worked < CLOCKS_PER_SEC / 10) {
    }
    const float percent = processCpuUsagePercent();
    // Less than 100 where others had the core, too.
    const std::chrono::duration<float> passed = std::chrono::steady_clock::now() - begin;
    EXPECT_NEAR(percent, 100.0f * 0.1f / passed.count(), 20.0f);
}
