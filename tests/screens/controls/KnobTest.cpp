#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "screens/touch/KnobGesture.h"
#include "screens/touch/KnobValue.h"

namespace {
/// A knob of 100 x 100 on a screen of 800, and a finger that moves every 20 ms.
struct Turned {
    KnobValue knob;
    KnobGesture gesture;
    double now = 0.0;

    explicit Turned(double position, const char16_t* method = u"AutoDetect",
                    QPointF at = {50, 20}) {
        knob.setPosition(position);
        press(method, at);
    }
    void press(const char16_t* method, QPointF at) {
        gesture.begin(knob, method, {100, 100}, 800, at, now);
    }
    void to(QPointF at, double after = 0.02) { gesture.move(knob, at, now += after); }
    void line(QPointF from, QPointF end, int steps) {
        for (int i = 1; i <= steps; ++i) to(from + (end - from) * i / steps, 0.05);
    }
    /// Round the middle, from one angle to another, in degrees clockwise from the top.
    void arc(double from, double end, double radius = 40.0) {
        for (double angle = from; std::abs(angle - end) > 0.5; angle += end > from ? 1 : -1) {
            to(onArc(angle, radius));
        }
    }
    static QPointF onArc(double degrees, double radius = 40.0) {
        const double a = degrees * std::numbers::pi / 180.0;
        return QPointF(50 + radius * std::sin(a), 50 - radius * std::cos(a));
    }
};
}  // namespace

TEST(KnobValue, snapsToStops) {
    KnobValue knob;
    knob.setStops({0.0f, 0.5f, 1.0f});
    knob.setPosition(0.4);
    EXPECT_EQ(knob.value(), 0.5);
    knob.setValue(0.8);
    EXPECT_EQ(knob.position(), 1.0);
}

TEST(KnobValue, keepsValuesOfItsOwnStops) {
    KnobValue knob;
    knob.setStops({0.0f, 0.5f, 1.0f}, {10.0f, 20.0f, 30.0f});
    struct {
        double asked, value, position;
    } const cases[] = {{19.5, 20, 0.5}, {19, 19, 0}, {30, 30, 1}};  // 19 is a whole 1 away from all
    for (const auto& is : cases) {
        knob.setValue(is.asked);
        EXPECT_EQ(knob.value(), is.value) << is.asked;
        EXPECT_EQ(knob.position(), is.position) << is.asked;
    }
    knob.setPosition(0.6);
    EXPECT_EQ(knob.value(), 20);
}

TEST(KnobValue, staysInRangeAndIgnoresWhatIsNoNumber) {
    KnobValue knob;
    EXPECT_TRUE(knob.setPosition(1.4));
    EXPECT_EQ(knob.value(), 1.0);
    EXPECT_FALSE(knob.setPosition(1.0));
    EXPECT_FALSE(knob.setValue(NAN));
    EXPECT_EQ(knob.value(), 1.0);
}

TEST(KnobGesture, aSlowStrokeOfTheWholeScreenTurnsTwice) {
    Turned is(0.0, u"LinearVertical", {50, 50});
    is.line({50, 50}, {50, -150}, 20);  // a quarter of the screen's height
    EXPECT_NEAR(is.knob.position(), 0.5, 1e-6);
}

TEST(KnobGesture, fastStrokesReachTwiceAsFarAndEarlyMovesAreNotLost) {
    Turned is(0.0, u"LinearVertical", {50, 50});
    is.to({50, 30}, 0.005);  // too early to count by itself
    EXPECT_EQ(is.knob.position(), 0.0);
    is.to({50, 10}, 0.0075);
    EXPECT_NEAR(is.knob.position(), 2 * 2 * 40.0 / 800, 1e-6);
}

TEST(KnobGesture, steppedKnobMovesByItsOwnHeight) {
    Turned is(0.0, u"LinearVertical", {50, 50});
    is.knob.setStops({0.0f, 0.5f, 1.0f}, {10.0f, 20.0f, 30.0f});
    is.press(u"LinearVertical", {50, 50});
    is.to({50, 20});  // 0.15: nearer to the first stop
    EXPECT_EQ(is.knob.value(), 10);
    is.to({50, -50});
    EXPECT_EQ(is.knob.value(), 20);
}

TEST(KnobGesture, findsOutByItselfHowTheFingerTurns) {
    // 90 degrees round the cap are a third of its way; the first strokes still count as upright.
    Turned round(0.2, u"AutoDetect", Turned::onArc(90));
    round.arc(90, 180);
    EXPECT_NEAR(round.knob.position(), 0.2 + 90.0 / 270, 0.01);

    Turned upright(0.2, u"AutoDetect", {50, 50});
    upright.line({50, 50}, {50, -110}, 16);
    EXPECT_NEAR(upright.knob.position(), 0.2 + 2 * 160.0 / 800, 0.01);

    // Straight, but askew: none of them goes round the middle.
    for (const double x : {10.0, 30.0, 50.0, 60.0, 70.0, 80.0, 95.0}) {
        for (const QPointF way : {QPointF(-40, 80), QPointF(40, -80), QPointF(-70, 75)}) {
            Turned leaning(0.6, u"AutoDetect", {x, 50});
            leaning.line({x, 50}, QPointF(x, 50) + way, 16);
            EXPECT_NEAR(leaning.knob.position(), 0.6 - 2 * way.y() / 800, 0.01)
                << x << ", " << way.x();
        }
    }

    // Short pushes from above or below the middle, wherever the knob stands.
    for (const double position : {0.0, 1.0 / 3, 2.0 / 3}) {
        for (const double y : {49.0, 50.0, 51.0}) {
            Turned push(position, u"AutoDetect", {50, y});
            push.line({50, y}, {50, y - 14}, 3);
            EXPECT_NEAR(push.knob.position(), position + 2 * 14.0 / 800, 0.01) << y;
        }
    }
}

TEST(KnobGesture, whatLeavesItStraightSidewaysDoesNotTurnIt) {
    for (const QPointF from :
         {QPointF(50, 5), QPointF(50, 50), QPointF(10, 95), QPointF(50, 130)}) {
        for (const QPointF way : {QPointF(200, 0), QPointF(-200, 20), QPointF(200, -25)}) {
            Turned is(0.5, u"AutoDetect", from);
            is.to(from + QPointF(std::copysign(5, way.x()), 4));  // fingers tremble
            is.line(from, from + way, 20);
            EXPECT_EQ(is.knob.position(), 0.5) << from.x() << ", " << from.y() << ": " << way.x();
            EXPECT_TRUE(is.gesture.hasLeft());
        }
    }
    Turned round(0.5, u"AutoDetect", Turned::onArc(0));  // begins sideways too
    round.arc(0, 120);
    EXPECT_GT(round.knob.position(), 0.75);
}

TEST(KnobGesture, slipsAtAStopAndTurnsBackAtOnce) {
    for (const char16_t* const method : {u"AutoDetect", u"Rotary"}) {
        for (int from = 0; from < 360; from += 30) {
            SCOPED_TRACE(from);
            Turned is(0.2, method, Turned::onArc(from));
            is.arc(from, from - 400);
            EXPECT_EQ(is.knob.position(), 0.0);
            is.arc(from - 400, from - 310);
            EXPECT_NEAR(is.knob.position(), 90.0 / 270, 0.01);
        }
    }
}

TEST(KnobGesture, guideLineIsFinerFurtherAway) {
    for (const double away : {50.0, 200.0}) {
        Turned is(0.5, u"VerticalAssisted", {50 + away, 50});
        EXPECT_EQ(is.gesture.guide()[1], QLineF(50 + away, 50 + away, 50 + away, 50 - away));
        is.to({50 + away, 50});
        EXPECT_NEAR(is.knob.position(), 0.5, 1e-6);
        is.to({50 + away, 25});  // the scale is twice `away` long
        EXPECT_NEAR(is.knob.position(), 0.5 + 25 / (2 * away), 1e-6) << away;
    }
}

TEST(KnobGesture, guideLineFollowsBeyondItsEnds) {
    Turned is(0.5, u"HorizontalAssisted", {50, 50});
    is.to({50 + 90, 50});  // the scale ends 50 to the right
    EXPECT_EQ(is.knob.position(), 1.0);
    is.to({50 + 80, 50});  // so the way back counts at once
    EXPECT_NEAR(is.knob.position(), 0.9, 1e-6);
}

TEST(KnobGesture, guideLineBeginsBelowTheFingerAndNeverTurnsAgainstIt) {
    const std::pair<const char16_t*, QPointF> kWays[] = {{u"VerticalAssisted", {0.3, 1}},
                                                         {u"HorizontalAssisted", {-1, 0.3}}};
    for (const auto& [method, down] : kWays) {
        for (const QPointF from : {QPointF(50, 5), QPointF(50, 95), QPointF(5, 50)}) {
            Turned is(0.6, method, from);
            is.to(from);
            EXPECT_NEAR(is.knob.position(), 0.6, 1e-6);
            QPointF at = from;
            for (int step = 1; step < 30; ++step) {  // aside more and more quickly
                const double before = is.knob.position();
                at += QPointF(down.x() * (std::abs(down.x()) < 1 ? step * step : 1),
                              down.y() * (std::abs(down.y()) < 1 ? step * step : 1));
                is.to(at);
                EXPECT_LT(is.knob.position(), before) << from.x() << ", " << from.y();
            }
        }
    }
}

TEST(KnobGesture, unknownMethodMovesNothing) {
    Turned is(0.3, u"Sideways");
    is.to({50, -200});
    is.to({300, -200});
    EXPECT_EQ(is.knob.position(), 0.3);
}
