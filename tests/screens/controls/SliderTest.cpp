#include <gtest/gtest.h>

#include "screens/touch/SliderGesture.h"

TEST(SliderGesture, isFinerAwayFromTheTrack) {
    SliderGesture slider;
    slider.begin(0.2, 100.0);
    EXPECT_NEAR(slider.move(200.0, 400.0), 0.45, 1e-9);
    EXPECT_NEAR(slider.move(200.0, 400.0, -100.0), 0.325, 1e-9);
    EXPECT_NEAR(slider.move(200.0, 400.0, 200.0), 0.2625, 1e-9);
    EXPECT_EQ(slider.move(200.0, 0.0), 0.2);  // no room to move in
}

TEST(SliderGesture, settlesOnStopsAndInsideItsRange) {
    EXPECT_EQ(settle(1.3, {}), 1.0);
    EXPECT_EQ(settle(0.3, {0.0f, 0.25f, 0.5f}), 0.25);
}
