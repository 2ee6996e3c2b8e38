/*
 * Paints the middle of a picture into a shape, over a dark ground that shows through when off.
 */
#include <QPainter>
#include <QPainterPath>

#include "screens/faces/facePainter.h"

void paintPicture(QPainter& painter, const QPainterPath& shape, const QImage& picture, bool on) {
    const QRectF box = shape.boundingRect();
    // A box of 100 by 100 takes the middle 200 by 200 of a 300 by 200 picture.
    QRectF part(QPointF(0, 0), box.size().scaled(picture.size(), Qt::KeepAspectRatio));
    part.moveCenter(QRectF(picture.rect()).center());
    painter.save();
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.setClipPath(shape);
    painter.fillRect(box, QColor(0xFF15121A));
    painter.setOpacity(on ? 1.0 : 0.25);
    painter.drawImage(box, picture, part);
    painter.restore();
}
