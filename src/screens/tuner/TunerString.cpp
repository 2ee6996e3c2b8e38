/*
 * Draws the string as waves whose swing grows with the cents and shrinks with the glow. paint()
 * lays down a band and a straight line, then five faint companions, then the main wave and, with
 * any glow, a green one over it. All waves come from paintWave(), which differs only by height and
 * pen; at a glow of 1 they lie flat.
 */
#include "screens/tuner/TunerString.h"

#include <QPainter>
#include <QtMath>

#include "screens/theme/palette.h"

namespace {

QColor faded(QRgb color, qreal alpha) {
    QColor result(color);
    result.setAlphaF(static_cast<float>(alpha));
    return result;
}

}  // namespace

TunerString::TunerString(QQuickItem* parent) : PaintedItem(parent) {
    setAntialiasing(true);
    connect(this, &TunerString::changed, this, [this] { update(); });
}

void TunerString::paint(QPainter* painter) {
    const qreal middle = height() / 2;
    painter->fillRect(QRectF(0, middle - 13, width(), 26), faded(palette::good, 0.18 * m_glow));
    painter->translate(0, middle);
    painter->setPen(QPen(QColor(palette::edge), 2));
    painter->drawLine(QPointF(0, 0), QPointF(width(), 0));

    const qreal cents = qMin(qAbs(m_cents), 50.0);
    // The root lets small errors show: 1 cent swings over 0.113 of half the height, 25 cents over
    // 0.565, only five times as far.
    const qreal swing = qMin(0.113 * std::sqrt(cents), 0.9) * middle * (1.0 - m_glow);
    constexpr int kCompanions = 5;
    // The faintest comes first, to lie underneath. The factor falls from 0.648 at 1 to -0.76 at 5,
    // so companions 3 to 5 swing against the main wave.
    for (int i = kCompanions; i > 0; --i) {
        const qreal alpha = (0.32 - 0.05 * i) * (1.0 - m_glow);
        paintWave(*painter, swing * (1.0 - 0.352 * i), QPen(faded(palette::light, alpha), 1.5));
    }
    paintWave(*painter, swing, QPen(faded(palette::light, 1.0 - m_glow), 4));
    if (m_glow > 0.0) paintWave(*painter, swing, QPen(faded(palette::good, m_glow), 5));
}

/// Three waves from end to end, widest in the middle.
void TunerString::paintWave(QPainter& painter, qreal height, const QPen& pen) const {
    constexpr int kPoints = 120;
    QPolygonF line;
    for (int i = 0; i <= kPoints; ++i) {
        const qreal x = static_cast<qreal>(i) / kPoints;
        line << QPointF(x * width(), height * std::sin(M_PI * x) * std::sin(6 * M_PI * x));
    }
    painter.setPen(pen);
    painter.drawPolyline(line);
}
