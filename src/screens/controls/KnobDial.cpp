/*
 * Paints a knob round the centre of its item, in layers: the arc with the preset's dot, then the
 * cap with its pick, then the dots of the stops. Positions run from 0 to 1; degrees() makes an
 * angle of them and onCircle() a point, while the sizes scale with m_diameter. A changed property
 * leads to a repaint through the signal they share.
 */
#include "screens/controls/KnobDial.h"

#include <QPainter>
#include <QtMath>

#include "screens/theme/palette.h"
#include "screens/theme/pickShape.h"

namespace {
// All in diameters of the knob.
constexpr double kArcWidth = 0.046;
// A pen straddles its path, so half its width is taken off: the arc's outer edge is then exactly
// the knob's diameter.
constexpr double kArcRadius = 0.5 - kArcWidth / 2;
constexpr double kCapRadius = 0.392;
constexpr double kLip = 0.018;
constexpr double kShadow = 0.042;
constexpr double kPickSize = 0.25;
constexpr double kPickRadius = 0.236;
constexpr double kPresetRadius = 0.028;
constexpr double kStopRadius = 0.033;
// With their radius the dots reach 0.591 diameters from the centre, about 54 at a diameter of 92,
// so the item must be larger than the knob.
constexpr double kStopDistance = 0.558;

// 0 gives -135, 0.5 gives 0 and 1 gives 135, which leaves a gap of 90 degrees at the bottom.
double degrees(double position) { return -135.0 + 270.0 * position; }  // clockwise from the top

// Green gains only three quarters: by 24 adds 24 to red and blue but 18 to green. The cap at 255
// keeps the colour valid.
QColor lighter(QColor color, int by) {
    return QColor(std::min(color.red() + by, 255), std::min(color.green() + by * 3 / 4, 255),
                  std::min(color.blue() + by, 255));
}
}  // namespace

KnobDial::KnobDial(QQuickItem* parent)
    : PaintedItem(parent),
      m_arcColor(palette::light),
      m_pickColor(palette::light),
      m_capColor(palette::floor) {
    setAntialiasing(true);
    // The properties are written straight to their members, so no setter could ask for the
    // repaint.
    connect(this, &KnobDial::changed, this, [this] { update(); });
}

// The angle counts from the top and y grows downwards, hence sine for x and minus cosine for y:
// position 0.5 gives (0, -radius).
QPointF KnobDial::onCircle(double position, double radius) const {
    const double angle = qDegreesToRadians(degrees(position));
    return QPointF(std::sin(angle), -std::cos(angle)) * radius * m_diameter;
}

void KnobDial::paint(QPainter* painter) {
    painter->translate(width() / 2, height() / 2);
    paintArc(*painter);
    paintCap(*painter);
    paintStops(*painter);
}

void KnobDial::paintArc(QPainter& painter) const {
    const double radius = kArcRadius * m_diameter;
    const QRectF circle(-radius, -radius, 2 * radius, 2 * radius);
    const auto arc = [&](QColor color, double from, double to) {
        painter.setPen(QPen(color, kArcWidth * m_diameter, Qt::SolidLine, Qt::RoundCap));
        // drawArc counts anticlockwise from three o'clock in sixteenths of a degree. The whole arc
        // thus starts at 225 degrees, passed as 3600, and spans -4320.
        const double start = 90.0 - degrees(from);
        painter.drawArc(circle, qRound(16 * start), qRound(-16 * 270.0 * (to - from)));
    };
    painter.setBrush(Qt::NoBrush);
    arc(QColor(0, 0, 0, 115), 0.0, 1.0);
    // The value may lie on either side of the origin: 0.25 with an origin of 0.5 lights 0.25 to
    // 0.5.
    const auto [low, high] = std::minmax(m_position, m_origin);
    if (high > low) arc(m_arcColor, low, high);
    if (m_presetPosition < 0.0) return;
    // The dot sits on the arc's own circle, so it changes colour where the lit part runs beneath
    // it.
    const bool lit = m_presetPosition >= low && m_presetPosition <= high;
    painter.setPen(Qt::NoPen);
    painter.setBrush(lit ? QColor(palette::ink) : m_pickColor);
    const double dot = kPresetRadius * m_diameter;
    painter.drawEllipse(onCircle(m_presetPosition, kArcRadius), dot, dot);
}

void KnobDial::paintCap(QPainter& painter) const {
    const double radius = kCapRadius * m_diameter;
    const double lip = kLip * m_diameter;
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0, 0, 0, 90));
    painter.drawEllipse(QPointF(0, kShadow * m_diameter), radius, radius);
    painter.setBrush(lighter(m_capColor, 24));
    painter.drawEllipse(QPointF(0, 0), radius, radius);
    QLinearGradient cap(0, -radius, 0, radius);
    cap.setColorAt(0.0, lighter(m_capColor, 11));
    cap.setColorAt(1.0, lighter(m_capColor, 2));
    painter.setBrush(cap);
    // Its top is lower by the lip while its bottom meets the disc beneath, so that disc shows as a
    // bright crescent along the upper rim.
    painter.drawEllipse(QPointF(0, lip / 2), radius, radius - lip / 2);
    painter.setBrush(m_pickColor);
    painter.drawPath(
        pickAt(onCircle(m_position, kPickRadius), kPickSize * m_diameter, degrees(m_position)));
}

// Relies on paintCap having switched the pen off.
void KnobDial::paintStops(QPainter& painter) const {
    const double dot = kStopRadius * m_diameter;
    // Fewer than two stops draw nothing, which also keeps the division below from dividing by
    // zero.
    for (int i = 0; m_stops > 1 && i < m_stops; ++i) {
        const double position = double(i) / (m_stops - 1);
        // The tolerance lights a stop that the knob has reached but for rounding. With five stops,
        // position 0.5 lights three.
        painter.setBrush(position <= m_position + 1e-6 ? m_pickColor : QColor(palette::soft));
        painter.drawEllipse(onCircle(position, kStopDistance), dot, dot);
    }
}
