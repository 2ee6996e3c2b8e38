#pragma once

#include <QQuickImageProvider>

#include "screens/cloud/pictures/CloudPictures.h"

/// Gives tiles to rich text, which never sees an address that the service named. Main thread.
class CloudTileProvider : public QQuickImageProvider {
public:
    CloudTileProvider() : QQuickImageProvider(Image) {}

    static void addTo(QQmlEngine& engine);
    /// For the "src" of an image. It is another once the picture has arrived.
    static QString sourceOf(const CloudTile& tile);

    QImage requestImage(const QString& id, QSize* size, const QSize& wanted) override;
};
