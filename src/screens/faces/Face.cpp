#include "screens/faces/Face.h"

#include <QPainter>
#include <QQuickWindow>

Face::Face(QQuickItem* parent) : QQuickPaintedItem(parent) {}

void Face::paint(QPainter* painter) {
    FaceRequest request = m_is;
    request.size = size();
    request.pixelRatio = window() ? window()->effectiveDevicePixelRatio() : 1.0;
    painter->drawImage(QPointF(0, 0), FaceProvider::face(request));
}
