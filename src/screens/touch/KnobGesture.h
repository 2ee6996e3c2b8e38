#pragma once

#include <QLineF>
#include <QPointF>
#include <QSizeF>
#include <QStringView>
#include <array>

#include "screens/touch/Sidestep.h"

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
    bool hasLeft() const { return m_sidestep.hasLeft(); }

    /// With a guide line: from the knob to the finger, the scale it slides on, and three ticks.
    bool hasGuide() const { return m_way == Way::Upright || m_way == Way::Level; }
    std::array<QLineF, 5> guide() const;

private:
    enum class Way { None, Push, Turn, Upright, Level };

    QPointF fromCentre(QPointF at) const;
    bool goesRound(QPointF at);
    void push(KnobValue& knob, QPointF at, double now);
    void turnTo(QPointF at);
    void slide(KnobValue& knob, QPointF at, double now);
    /// On the scale of the guide line. It grows with the value.
    double along(QPointF at) const { return m_way == Way::Upright ? -at.y() : at.x(); }
    /// Further away from the knob it is longer: finer.
    double scaleLength() const;

    Way m_way = Way::None;
    Sidestep m_sidestep;
    QSizeF m_size;
    double m_screenHeight = 1.0;
    QPointF m_start, m_finger;
    double m_startTime = 0.0, m_startPosition = 0.0;
    double m_reached = 0.0;  // if it is a turn, or slides along the guide line
    QPointF m_pushed;        // so far
    double m_pushTime = 0.0;

    bool m_guesses = false;           // a push may still become a turn
    QPointF m_mark, m_stroke, m_arm;  // the last stroke's end, its way, and the middle's way to it
    double m_bent = 0.0, m_round = 0.0;  // degrees of all strokes
};
