/*
 * Checks how TreadleGesture turns a finger's path into a value from 0 to 1, and which scale
 * touchScale picks for a number of pixels per millimetre.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "screens/theme/screenScale.h"
#include "screens/touch/TreadleGesture.h"

TEST(TreadleGesture, followsTheFingerRoundItsHinge) {
    const QSizeF size(1000, 300);
    const QPointF hinge(292, 229.2);
    const auto at = [&](double degrees, double arm) {
        const double a = degrees * std::numbers::pi / 180.0;
        return hinge + arm * QPointF(std::cos(a), std::sin(a));
    };
    TreadleGesture treadle;
    treadle.begin(true, size, 0.0, at(-3, 600));
    // The whole travel is 10 degrees, so the 5 from -3 to 2 give 0.5. Y grows downwards, so a
    // larger angle means a lower finger on this side.
    EXPECT_NEAR(treadle.move(at(2, 600)), 0.5, 0.002);
    EXPECT_EQ(treadle.move(at(30, 600)), 1.0);
    EXPECT_EQ(treadle.move(at(-30, 600)), 0.0);
    for (const double degrees : {0.0, -45.0, 180.0}) {  // beside the hinge it doesn't leap
        treadle.begin(true, size, 0.5, at(degrees, 5));
        EXPECT_NEAR(treadle.move(at(degrees, 5) + QPointF(3, 10)), 0.5, 0.2) << degrees;
    }
}

TEST(TreadleGesture, isPushedUpByFourFifthsOfItsHeight) {
    TreadleGesture treadle;
    treadle.begin(false, {500, 300}, 0.0, {100, 250});
    // 120 up, out of the 240 that are four fifths of 300, give 0.5; the 80 sideways don't count.
    EXPECT_NEAR(treadle.move({180, 130}), 0.5, 1e-9);
    EXPECT_EQ(treadle.move({100, -100}), 1.0);
    treadle.begin(false, {500, 900}, 0.0, {100, 250});  // on a screen that stands upright
    // The same 120 still give a half: four fifths of 900 would be 720, and the value 0.17.
    EXPECT_NEAR(treadle.move({100, 130}), 0.5, 1e-9);
}

TEST(ScreenScale, leavesRoomForAFinger) {
    struct {
        double wide, inches, scale;  // of 16 : 10 screens
    } const screens[] = {{1280, 10.1, 1.0}, {1920, 10.1, 1.75}, {2560, 12.3, 2.0}, {1920, 24, 1.0}};
    for (const auto& is : screens) {
        // The width is 16 / 18.87 of the diagonal: 10.1 inches make 217.5 mm, hence 5.9 pixels per
        // mm for 1280 and 8.8 for 1920.
        const double millimetres = 25.4 * is.inches * 16 / std::hypot(16, 10);
        EXPECT_EQ(touchScale(is.wide / millimetres), is.scale) << is.wide << ' ' << is.inches;
    }
    EXPECT_EQ(touchScale(INFINITY), 1.0);  // a screen that doesn't know its size
}
