/*
 * Draws the part of a tempo scale that fits the item, with the current tempo in the middle. Each
 * change of a property emits changed, which asks for a repaint; paint then works out which tempos
 * are in sight and has paintTempo draw each.
 */
#include "screens/metronome/TempoScale.h"

#include <QPainter>
#include <cmath>

#include "screens/theme/palette.h"

TempoScale::TempoScale(QQuickItem* parent) : PaintedItem(parent) {
    connect(this, &TempoScale::changed, this, [this] { update(); });
}

void TempoScale::paint(QPainter* painter) {
    const qreal reach = width() / 2 / m_spacing + 2;  // a number is wider than its line
    const int first = std::max(m_from, static_cast<int>(std::ceil(m_tempo - reach)));
    const int last = std::min(m_to, static_cast<int>(m_tempo + reach));
    painter->setFont(m_font);
    for (int tempo = first; tempo <= last; ++tempo) {
        paintTempo(*painter, tempo, width() / 2 + (tempo - m_tempo) * m_spacing);
    }
}

void TempoScale::paintTempo(QPainter& painter, int tempo, qreal x) const {
    const qreal distance = std::abs(x - width() / 2) / (width() / 2);
    const bool isTen = tempo % 10 == 0;
    // Fades from 1.0 in the middle through 0.515 halfway to the edge, and stays at 0.145 from
    // about 0.88 of the way on.
    painter.setOpacity(std::max(0.145, 1.0 - 0.97 * distance));
    const qreal thickness = isTen ? 4.0 : 3.0;
    painter.fillRect(QRectF(std::round(x - thickness / 2), 0.42 * height(), thickness,
                            (isTen ? 0.27 : 0.156) * height()),
                     QColor(palette::soft));
    if (!isTen) return;
    // At most one tempo is this near: at 119.6 the 120 is lit, being 0.4 away.
    const bool isRead = std::abs(tempo - m_tempo) < 0.5;
    painter.setPen(QColor(isRead ? palette::light : palette::soft));
    painter.drawText(QRectF(x - 40, 0, 80, 0.46 * height()), Qt::AlignCenter,
                     QString::number(tempo));
}
