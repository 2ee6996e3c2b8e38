#pragma once

#include <QCache>
#include <QSet>

#include "screens/faces/PictureDownloader.h"

/// A picture that the service names, with rounded corners. A face stands in while it isn't here.
struct CloudTile {
    QString address;
    QString name;  // what the face is computed from
    QSizeF size;
    double radius = 0.0;
};

/// The pictures of presets, lists and players, kept in memory while there is room. Main thread.
class CloudPictures : public QObject {
    Q_OBJECT

public:
    static CloudPictures& sharedInstance();

    /// Asks for a picture that isn't here; arrived() follows if it comes.
    bool has(const CloudTile& tile);
    QImage draw(const CloudTile& tile);
    /// An address that brought no picture isn't asked again before this.
    void forgetFailures() { m_failed.clear(); }

signals:
    void arrived(const QString& address);

private:
    using QObject::QObject;
    using Key = std::pair<QString, int>;  // address and shorter side in pixels
    static Key keyOf(const CloudTile& tile);

    QCache<Key, QImage> m_pictures{32 << 20};  // bytes
    QSet<Key> m_underWay;
    QSet<QString> m_failed;
    PictureDownloader m_downloader;
};
