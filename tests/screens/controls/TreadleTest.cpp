#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "screens/theme/screenScale.h"
#include "screens/touch/TreadleGesture.h"

TEST(TreadleGesture, followsTheFingerRoundItsHinge) {
    const QSizeF size(1000, 300);
    const QPointF hinge(292, 229.2);
    const auto at = [&](double degrees) {
        const double a = degrees * std::numbers::pi / 180.0;
        return hinge + 100 * QPointF(std::cos(a), std::sin(a));
    };
    TreadleGesture treadle;
    treadle.begin(true, size, 0.0, at(-3));  // through the angle where the count starts anew
    EXPECT_NEAR(treadle.move(at(2)), 0.5, 1e-6);
    EXPECT_EQ(treadle.move(at(30)), 1.0);
    EXPECT_EQ(treadle.move(at(-30)), 0.0);
}

TEST(TreadleGesture, isPushedUpByFourFifthsOfItsHeight) {
    TreadleGesture treadle;
    treadle.begin(false, {500, 300}, 0.0, {100, 250});
    EXPECT_NEAR(treadle.move({180, 130}), 0.5, 1e-9);
    EXPECT_EQ(treadle.move({100, -100}), 1.0);
}

TEST(ScreenScale, leavesRoomForAFinger) {
    struct {
        double wide, inches, scale;  // of 16 : 10 screens
    } const screens[] = {{1280, 10.1, 1.0}, {1920, 10.1, 1.75}, {2560, 12.3, 2.0}, {1920, 24, 1.0}};
    for (const auto& is : screens) {
        const double millimetres = 25.4 * is.inches * 16 / std::hypot(16, 10);
        EXPECT_EQ(touchScale(is.wide / millimetres), is.scale) << is.wide << ' ' << is.inches;
    }
    EXPECT_EQ(touchScale(INFINITY), 1.0);  // a screen that doesn't know its size
}
