/*
 * Checks three functions of plain numbers, with no window: stripLayout and reorderStep on tiles of
 * width 100, and dragToggle fed with its own last answer.
 */
#include "screens/chain/strip/stripLayout.h"

#include <gtest/gtest.h>

using Row = std::vector<double>;

TEST(StripLayout, tilesShareTheRoom) {
    // The 300 left over makes four gaps of 75; with ten tiles the gap stays at 10.
    EXPECT_EQ(stripLayout(Row(3, 100.0), 600, 10), Row({75, 250, 425}));
    const Row full = stripLayout(Row(10, 100.0), 600, 10);
    EXPECT_EQ(full.front(), 10);
    EXPECT_EQ(full.back(), 1000);
    EXPECT_TRUE(stripLayout({}, 600, 10).empty());
}

TEST(StripLayout, aDraggedTileMovesOnAtHalfTheWay) {
    const Row row(3, 100.0);  // at 75, 250 and 425
    struct {
        int place;
        double left;
        int to;
    } const kCases[] = {{0, 160, 0}, {0, 165, 1}, {1, 165, 1}, {1, 160, 0},
                        {0, -90, 0}, {2, 900, 2}, {0, 900, 1}};
    // The way from 75 to 250 is half done at 162.5, so 160 stays and 165 moves on.
    for (const auto& [place, left, to] : kCases) {
        EXPECT_EQ(reorderStep(row, 600, 10, place, left), to) << place << " at " << left;
    }
}

TEST(StripLayout, aTremblingFingerSwitchesOnce) {
    bool isOn = true;
    int switched = 0;
    for (const double lift : {0.1, 0.5, 0.7, 0.6, 0.66, 0.5, 0.9, 0.4, 0.3, 0.4, 0.2}) {
        const bool before = isOn;
        isOn = dragToggle(lift, isOn);
        switched += isOn != before;
    }
    EXPECT_TRUE(isOn);
    EXPECT_EQ(switched, 2);
}
