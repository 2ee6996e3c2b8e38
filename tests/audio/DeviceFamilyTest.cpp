/*
 * Checks by a table that machine name and screen width give the expected family number, and that
 * this number and the latency switch give the buffer size.
 */
#include <gtest/gtest.h>

#include "audio/devices/deviceFamily.h"

namespace {

TEST(DeviceFamily, decidesOnTheBuffer) {
    const std::tuple<const char*, int32_t, int32_t, int32_t, int32_t> kCases[] = {
        // machine, screen width, family, frames, at ultra-low latency
        {"x86_64", 1280, 3, 256, 128},   {"i686", 320, 2, 256, 128},
        {"aarch64", 1280, 0, 256, 128},  {"iPhone2,1", 320, 6, 512, 256},
        {"iPhone7,1", 414, 9, 256, 128}, {"iPhone9,1", 375, 20, 256, 128},
        {"iPod3,1", 320, 13, 512, 256},  {"iPad2,1", 768, 16, 256, 128},
    };
    for (const auto& [machine, width, family, frames, ultraLow] : kCases) {
        // The width matters for the machine names in the table's lookup, while the buffer follows
        // from the family alone.
        EXPECT_EQ(platformType(machine, width), family) << machine;
        EXPECT_EQ(bufferFrames(family, false), frames) << machine;
        EXPECT_EQ(bufferFrames(family, true), ultraLow) << machine;
    }
    EXPECT_STREQ(platformString(16), "iPad 2G");
    EXPECT_STREQ(platformString(-1), "Unknown iOS device");
}

}  // namespace
