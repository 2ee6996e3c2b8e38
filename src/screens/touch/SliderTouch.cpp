/*
 * Moves the handle at once and then asks the owner. What the owner answers from within moved waits
 * in m_next until ended shows it, and so does a value that runs by itself during a touch. Each new
 * ask clears m_next, so an older answer can't come back later.
 */
#include "screens/touch/SliderTouch.h"

#include <QScopedValueRollback>
#include <cmath>
#include <utility>

void SliderTouch::setValue(qreal value) {
    if (isPressed() && (m_runs || m_isAsking)) return void(m_next = value);
    if (!std::isfinite(value)) return;
    m_next = qQNaN();
    value = settle(value, m_stops);
    if (value == m_value) return;
    m_value = value;
    // The drag starts afresh from the new value below the finger, or its next move would jump back
    // to the old one.
    if (isOvertaken()) m_gesture.begin(m_value, along(finger()));
    emit valueChanged();
}

void SliderTouch::setStops(const QList<qreal>& stops) {
    m_stops.assign(stops.begin(), stops.end());
    setValue(m_value);
}

void SliderTouch::ask(double value) {
    m_next = qQNaN();
    m_value = value;
    emit valueChanged();
    const QScopedValueRollback asking(m_isAsking, true);
    emit moved(m_value);
}

void SliderTouch::nudge(qreal way) {
    const double step =
        m_stops.size() > 1 ? std::copysign(1.0 / double(m_stops.size() - 1), way) : way;
    ask(settle(m_value + step, m_stops));
}

/// Grows with the value.
double SliderTouch::along(QPointF at) const { return m_vertical ? -at.y() : at.x(); }

void SliderTouch::began(QPointF at, double now) {
    m_gesture.begin(m_value, along(at));
    // Sideways is the very way of a level slider, so only an upright one may take it for a swipe.
    m_sidestep.begin(at, now, m_vertical ? 48.0 : 0.0);
}

void SliderTouch::moved(QPointF at, double now) {
    if (!m_sidestep.stays(at, now)) return;
    const double travel = (m_vertical ? height() : width()) - m_handleLength;
    const double aside = m_vertical ? 0.0 : at.y() - height() / 2;
    ask(settle(m_gesture.move(along(at), travel, aside), m_stops));
}

// With nothing waiting this passes NaN, which setValue turns away.
void SliderTouch::ended() { setValue(std::exchange(m_next, qQNaN())); }

void SliderTouch::onDoubleTap() {
    // The empty list lets the default lie between the stops.
    if (!std::isnan(m_defaultValue)) ask(settle(m_defaultValue, {}));
}

void SliderTouch::wheelEvent(QWheelEvent* event) {
    if (event->angleDelta().y() == 0) return event->ignore();
    nudge(event->angleDelta().y() / 120.0 *
          (event->modifiers() & Qt::ShiftModifier ? 0.001 : 0.01));
    event->accept();
}
