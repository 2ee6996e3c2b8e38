#include "screens/touch/TreadleGesture.h"

#include <QtMath>
#include <algorithm>

void TreadleGesture::begin(bool hinged, QSizeF size, double value, QPointF at) {
    m_hinged = hinged;
    m_size = size;
    m_first = value;
    m_start = at;
}

double TreadleGesture::angle(QPointF at) const {
    const QPointF arm = QPointF(kHingeX * m_size.width(), kHingeY * m_size.height()) - at;
    return qRadiansToDegrees(std::atan2(arm.y(), arm.x()));
}

double TreadleGesture::move(QPointF to) const {
    double way = 0.0;
    if (m_hinged) {
        way = std::remainder(angle(to) - angle(m_start), 360.0) / kTilt;
    } else if (m_size.height() > 0.0) {
        way = (m_start.y() - to.y()) / (0.8 * m_size.height());
    }
    return std::clamp(m_first + way, 0.0, 1.0);
}
