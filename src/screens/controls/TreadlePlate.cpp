/*
 * Paints a plate with ribs in one of two views, chosen by m_hinged. From the side, one fixed
 * rectangle is turned round the hinge, whose place and tilt come from TreadleGesture; from above,
 * the shape itself is computed anew from the value. Both clamp the value to 0 to 1 and stack
 * shadow, lip, plate and ribs in this order.
 */
#include "screens/controls/TreadlePlate.h"

#include <QPainter>
#include <QtMath>
#include <algorithm>

#include "screens/theme/palette.h"
#include "screens/touch/TreadleGesture.h"

namespace {
constexpr double kRadius = 24.0;
constexpr int kRibs = 9;
}  // namespace

TreadlePlate::TreadlePlate(QQuickItem* parent)
    : PaintedItem(parent),
      m_color(enamelOf(u"FILT").mid),
      m_ribColor(enamelOf(u"FILT").form),
      m_lipColor(enamelOf(u"FILT").deep) {
    setAntialiasing(true);
    connect(this, &TreadlePlate::changed, this, [this] { update(); });
}

void TreadlePlate::paint(QPainter* painter) {
    painter->setPen(Qt::NoPen);
    m_hinged ? paintFromSide(*painter) : paintFromAbove(*painter);
}

void TreadlePlate::paintFromSide(QPainter& painter) const {
    const QPointF hinge(TreadleGesture::kHingeX * width(), TreadleGesture::kHingeY * height());
    // Room for the toe to rise by the sine of the tilt.
    const double rise = std::sin(qDegreesToRadians(TreadleGesture::kTilt)) * (width() - hinge.x());
    // Measured from the hinge, like the whole plate, because the painter is moved there before it
    // turns. The raised toe keeps 8 to spare.
    const double top = rise + 8 - hinge.y();
    // A top 100 above the hinge is -100 here and gives a lean of 26.
    const double lean = 8 - 0.18 * top;  // as far as the upper corners swing out
    const QRectF plate(QPointF(lean - hinge.x(), top),
                       QPointF(width() - hinge.x() - 8, 0.06 * height()));
    // Drawn before the painter turns, so the shadow stays on the floor.
    painter.setBrush(QColor(0, 0, 0, 90));
    painter.drawRoundedRect(QRectF(8, 0.9 * height(), width() - 16, 0.1 * height()), 10, 10);
    painter.translate(hinge);
    // Negative angles turn anticlockwise and lift the right end: value 0 has the full tilt, 1 lies
    // flat.
    painter.rotate(-TreadleGesture::kTilt * (1.0 - std::clamp(m_value, 0.0, 1.0)));
    painter.setBrush(m_lipColor);
    painter.drawRoundedRect(plate.adjusted(0, 0, 0, 9), kRadius, kRadius);
    painter.setBrush(m_color);
    painter.drawRoundedRect(plate, kRadius, kRadius);
    painter.setBrush(m_ribColor);
    // Leaves 30 free at each end; a rib fills the middle 0.6 of its step.
    const double step = (plate.width() - 60) / kRibs;
    for (int rib = 0; rib < kRibs; ++rib) {
        painter.drawRoundedRect(QRectF(plate.left() + 30 + (rib + 0.2) * step, plate.top() + 18,
                                       0.6 * step, plate.height() - 36),
                                9, 9);
    }
}

void TreadlePlate::paintFromAbove(QPainter& painter) const {
    const double value = std::clamp(m_value, 0.0, 1.0);
    // Toe down: the far end sinks, so it looks longer and narrower there, over less shadow.
    const double top = 0.15 * height() * (1.0 - value) + 4;
    // At a width of 200 this grows from 4 to 14 as the value goes from 0 to 1.
    const double inset = 4 + 0.05 * width() * value;
    const double bottom = height() - 14;
    // Maps the unit square onto a trapezoid, y 0 being the far end. At width 200 and value 1 the
    // margin is 18 there and 4 at the near end, so the plate's outline and ribs share one
    // perspective.
    const auto at = [&](double x, double y) {
        const double side = inset * (1.0 - y) + 4;
        return QPointF(side + x * (width() - 2 * side), top + y * (bottom - top));
    };
    const auto bar = [&](double left, double from, double right, double to) {
        return QPolygonF({at(left, from), at(right, from), at(right, to), at(left, to)});
    };
    // The pen has the fill's colour and round joins, which rounds the corners but also widens the
    // shape by half of `round` on each side.
    const auto slab = [&](const QPolygonF& shape, const QColor& color, double round) {
        painter.setBrush(color);
        painter.setPen(QPen(color, round, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolygon(shape);
    };
    const QPolygonF plate = bar(0.02, 0.05, 0.98, 0.95);
    // The shadow lies 17 lower at value 0 and 5 lower at 1.
    slab(plate.translated(0, 5 + 12 * (1.0 - value)), QColor(0, 0, 0, 90), 20);
    slab(plate.translated(0, 7), m_lipColor, 20);
    slab(plate, m_color, 20);
    for (int rib = 0; rib < kRibs; ++rib) {
        // The ribs share the span from 0.1 to 0.9, each as thick as half its pitch.
        const double y = 0.1 + 0.8 * (rib + 0.2) / kRibs;
        slab(bar(0.06, y, 0.94, y + 0.4 / kRibs), m_ribColor, std::min(5.0, height() / 60));
    }
}
