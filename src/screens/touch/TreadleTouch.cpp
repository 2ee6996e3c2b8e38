#include "screens/touch/TreadleTouch.h"

#include <QScopedValueRollback>

#include "screens/touch/TapLaw.h"

void TreadleTouch::setValue(qreal value) {
    m_value = value;
    if (isOvertaken()) hold(finger());
}

void TreadleTouch::hold(QPointF at) { m_gesture.begin(m_hinged, size(), m_value, at); }

void TreadleTouch::began(QPointF at, double) {
    m_start = at;
    m_pushes = false;
}

/// A few pixels are a lot on its short way: it goes along once the finger doesn't tap.
void TreadleTouch::moved(QPointF at, double) {
    if (!m_pushes) {
        m_pushes = hasSlid(m_start, at);
        return hold(at);
    }
    const double value = m_gesture.move(at);
    if (value == m_value) return;
    m_value = value;
    const QScopedValueRollback asking(m_isAsking, true);
    emit moved(value);
}
