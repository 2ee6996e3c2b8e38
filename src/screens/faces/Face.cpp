#include "screens/faces/Face.h"

#include <QPainter>
#include <QQuickWindow>

#include "screens/faces/UIImageCache.h"

Face::Face(QQuickItem* parent) : QQuickPaintedItem(parent) {
    connect(&UIImageCache::sharedInstance(), &UIImageCache::loaded, this,
            [this](const QString& file) {
                if (file == m_picture) update();
            });
}

void Face::paint(QPainter* painter) {
    FaceRequest request = m_request;
    request.size = size();
    request.picture = UIImageCache::sharedInstance().imageNamed(m_picture);
    request.pixelRatio = window() ? window()->effectiveDevicePixelRatio() : 1.0;
    painter->drawImage(QPointF(0, 0), FaceProvider::face(request));
}
