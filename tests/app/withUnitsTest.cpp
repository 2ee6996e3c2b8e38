/*
 * Compares what withUnits() makes of whole label texts, with a space before a unit and a true
 * minus sign for a hyphen before a number, while names such as "4x12 Celest V-30s" stay untouched.
 */
#include "app/withUnits.h"

#include <gtest/gtest.h>

TEST(withUnits, writesAllAlike) {
    constexpr std::pair<const char*, const char*> kCases[] = {
        {"-8.9dB", "−8.9 dB"},
        {"-8.9 dB", "−8.9 dB"},
        {"412ms", "412 ms"},
        {"25L", "25 L"},
        {"1.5L 2.0R", "1.5 L 2.0 R"},
        {"+3dB", "+3 dB"},
        {"-0.0dB", "0.0 dB"},
        {"-0.05", "−0.05"},
        {"1.25KHz", "1.25 kHz"},
        {"Dry 30%  Wet 70%", "Dry 30 %  Wet 70 %"},
        {"Low Cutoff: 80.0Hz", "Low Cutoff: 80.0 Hz"},
        {"4x12 Celest V-30s", "4x12 Celest V-30s"},
        {"1/4", "1/4"},
        {"", ""},
    };
    for (const auto& [text, shown] : kCases) EXPECT_EQ(withUnits(text), shown);
}
