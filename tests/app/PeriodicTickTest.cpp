#include "app/PeriodicTick.h"

#include <gtest/gtest.h>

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
    for (const double percent : {85, 85, 85, 80, 85, 85, 85, 85, 300, 80, 85}) {
        counts.push_back(overload.count(percent).value_or(0));
    }
    EXPECT_EQ(counts, std::vector({0, 0, 0, 0, 0, 0, 0, 4, 5, 0, 0}));
}

TEST(CpuLoad, countsACoreAs100Percent) {
    CpuLoad load;
    load.percent();
    timespec cpu{}, start{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &start);
    const auto wall = std::chrono::steady_clock::now();
    do {
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &cpu);
    } while (cpu.tv_sec - start.tv_sec + 1e-9 * (cpu.tv_nsec - start.tv_nsec) < 0.1);
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - wall;
    EXPECT_NEAR(load.percent(), 100.0 * 0.1 / passed.count(), 5.0);  // others may work, too
}
