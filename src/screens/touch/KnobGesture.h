#pragma once

#include <QLineF>
#include <QPointF>
#include <QSizeF>
#include <QStringView>
#include <array>

class KnobValue;

/// Turns the way of a finger into turns of a knob. Points are in the knob's coordinates, times in
/// seconds on any steady clock.
class KnobGesture {
public:
    /// The touch begins. `method` is the text of the setting "Main.KnobControlMethod"; with a text
    /// that isn't known the finger moves nothing.
    void begin(const KnobValue& knob, QStringView method, QSizeF size, double screenHeight,
               QPointF at, double now);
    void move(KnobValue& knob, QPointF at, double now);
    /// Somebody else has turned the knob below the finger.
    void goOn(double before, double position);

    /// Left the knob straight sideways, and so doesn't turn it.
    bool hasLeft() const { return m_leaves == Leaves::Yes; }

    /// With a guide line: from the knob to the finger, the scale it slides on, and three ticks.
    bool hasGuide() const { return m_upright.chance == 1.0 || m_level.chance == 1.0; }
    std::array<QLineF, 5> guide() const;

private:
    enum class Leaves { No, Perhaps, Yes };
    struct Vertical {
        double chance = 0.0;  // how likely it is that this is what the finger does
        QPointF last, mark;
        double lastTime = 0.0;
    };
    struct Rotary {
        double chance = 0.0;
        QPointF mark;
        double angle = 0.0;  // of the finger, at the start
    };
    struct Guided {  // further away the scale is longer: finer
        double chance = 0.0;
        double shift = 0.0;
        double low = 0.0, high = 0.0;

        double positionOf(double along) const { return (along - low) / (high - low); }
    };

    QPointF fromCentre(QPointF at) const;
    Leaves guessLeaving(QPointF at) const;
    void guessVertical(QPointF at);
    void guessRotary(QPointF at);
    void turnVertical(KnobValue& knob, QPointF at, double now);
    void turnRotary(KnobValue& knob, QPointF at) const;
    void layScales(QPointF at);
    void layScale(Guided& guided, double along, double away, double middle) const;

    Leaves m_leaves = Leaves::No;
    Vertical m_vertical;
    Rotary m_rotary;
    bool m_turns = false;    // and doesn't push
    double m_nearest = 0.0;  // to the middle, so far
    Guided m_upright, m_level;
    QSizeF m_size;
    double m_screenHeight = 1.0;
    double m_startTime = 0.0;
    QPointF m_start, m_finger;
    double m_startPosition = 0.0;
};
