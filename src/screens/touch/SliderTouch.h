#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/touch/FingerArea.h"
#include "screens/touch/Sidestep.h"
#include "screens/touch/SliderGesture.h"

/// The touch area of a slider: the whole track. Holds a value from 0 to 1, asks for new ones.
class SliderTouch : public FingerArea {
    Q_OBJECT
    QML_ELEMENT
    /// The owner's answer to `moved` is shown once the finger lets go.
    Q_PROPERTY(qreal value READ value WRITE setValue NOTIFY valueChanged)
    /// The value runs by itself, as the place in a song, and doesn't take the handle from a finger.
    Q_PROPERTY(bool runs MEMBER m_runs)
    Q_PROPERTY(bool vertical MEMBER m_vertical)
    /// Of the handle, along the track.
    Q_PROPERTY(qreal handleLength MEMBER m_handleLength)
    /// What a double tap brings back; NaN: nothing.
    Q_PROPERTY(qreal defaultValue MEMBER m_defaultValue)
    Q_PROPERTY(QList<qreal> stops READ stops WRITE setStops)

public:
    using FingerArea::FingerArea;

    qreal value() const { return m_value; }
    void setValue(qreal value);
    QList<qreal> stops() const { return {m_stops.begin(), m_stops.end()}; }
    void setStops(const QList<qreal>& stops);

    Q_INVOKABLE void nudge(qreal way);

signals:
    void valueChanged();
    void moved(qreal value);

protected:
    void began(QPointF at, double now) override;
    void moved(QPointF at, double now) override;
    void ended() override;
    void onDoubleTap() override;
    bool isFine() const override { return true; }
    bool givesUp() const override { return m_sidestep.hasLeft(); }
    void wheelEvent(QWheelEvent* event) override;

private:
    void ask(double value);
    double along(QPointF at) const;

    SliderGesture m_gesture;
    Sidestep m_sidestep;
    std::vector<float> m_stops;
    qreal m_value = 0.0;
    qreal m_next = qQNaN();  // the owner's, since the finger last moved
    qreal m_handleLength = 0.0;
    qreal m_defaultValue = qQNaN();
    bool m_vertical = false;
    bool m_runs = false;
};
