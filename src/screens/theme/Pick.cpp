/*
 * Paints the pick in the middle of its item, over a halo if it has one, and again whenever a
 * property changes.
 */
#include "screens/theme/Pick.h"

#include <QPainter>

#include "screens/theme/palette.h"
#include "screens/theme/pickShape.h"

Pick::Pick(QQuickItem* parent) : PaintedItem(parent), m_color(palette::light) {
    setAntialiasing(true);
    connect(this, &Pick::changed, this, [this] { update(); });
}

void Pick::paint(QPainter* painter) {
    // Both strokes are centred on the outline, so the border adds its width to the box and the
    // halo twice its own. With 100 pixels, a border of 4 and a halo of 3, the pick gets 94.
    const double room = std::min(width(), height()) - std::max(m_borderWidth, 2 * m_haloWidth);
    const QPainterPath path =
        pickAt({width() / 2, height() / 2}, m_size > 0 ? m_size : room, m_direction);
    if (m_haloWidth > 0) {
        // Drawn first, so that the pick covers the inner half of this stroke.
        painter->strokePath(
            path, QPen(m_haloColor, 2 * m_haloWidth, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    }
    painter->setPen(m_borderWidth > 0 ? QPen(m_borderColor, m_borderWidth) : QPen(Qt::NoPen));
    painter->setBrush(m_color);
    painter->drawPath(path);
}
