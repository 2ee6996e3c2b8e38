#include "screens/touch/TreadleGesture.h"

#include <QtMath>
#include <algorithm>
#include <cmath>

void TreadleGesture::begin(bool hinged, QSizeF size, double value, QPointF at) {
    m_start = at.y();
    m_first = value;
    m_way = -0.8 * std::min(size.height(), 300.0);  // a taller plate isn't slower
    if (!hinged) return;
    // Beside the hinge, and on a small screen, a pixel would be worth a leap.
    const double arm = at.x() - kHingeX * size.width();
    m_way = std::copysign(std::max(80.0, std::abs(arm) * qDegreesToRadians(kTilt)), arm);
}

double TreadleGesture::move(QPointF to) const {
    return m_way == 0.0 ? m_first : std::clamp(m_first + (to.y() - m_start) / m_way, 0.0, 1.0);
}
