#include "screens/touch/TreadleTouch.h"

void TreadleTouch::began(QPointF at, double) { m_gesture.begin(m_hinged, size(), m_value, at); }

void TreadleTouch::moved(QPointF at, double) {
    const double value = m_gesture.move(at);
    if (value == m_value) return;
    m_value = value;
    emit moved(value);
}
