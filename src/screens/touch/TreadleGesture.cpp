#include "screens/touch/TreadleGesture.h"

#include <QtMath>
#include <algorithm>
#include <cmath>

void TreadleGesture::begin(bool hinged, QSizeF size, double value, QPointF at) {
    m_start = at;
    m_first = value;
    m_way = {0.0, -0.8 * std::min(size.height(), 300.0)};  // a taller plate isn't slower
    if (!hinged) return;
    const QPointF arm = at - QPointF(kHingeX * size.width(), kHingeY * size.height());
    // Beside the hinge a pixel would be worth a leap.
    const double length = std::max(1.0, std::hypot(arm.x(), arm.y()));
    const double longer = std::max(1.0, size.width() / 3 / length);
    m_way = QPointF(-arm.y(), arm.x()) * qDegreesToRadians(kTilt) * longer;
}

double TreadleGesture::move(QPointF to) const {
    const double square = QPointF::dotProduct(m_way, m_way);
    if (square == 0.0) return m_first;
    return std::clamp(m_first + QPointF::dotProduct(to - m_start, m_way) / square, 0.0, 1.0);
}
