#include "screens/touch/TreadleTouch.h"

#include <QScopedValueRollback>

void TreadleTouch::setValue(qreal value) {
    m_value = value;
    if (isOvertaken()) began(finger(), 0.0);
}

void TreadleTouch::began(QPointF at, double) { m_gesture.begin(m_hinged, size(), m_value, at); }

void TreadleTouch::moved(QPointF at, double) {
    const double value = m_gesture.move(at);
    if (value == m_value) return;
    m_value = value;
    const QScopedValueRollback asking(m_isAsking, true);
    emit moved(value);
}
