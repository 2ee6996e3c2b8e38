#pragma once

#include <QObject>
#include <QSet>
#include <QUrl>

#include "screens/faces/PictureDownloader.h"

/// Written as PNG, whatever was sent: what lies in a pack is a picture.
bool keepPicture(const QImage& picture, const QString& file);

/// Brings the pictures that packs name by an address, in the background, and keeps them as files.
class PackPictures : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    /// Each address is asked once. Only the web is: a pack can't have a file of this machine read.
    void fetch(const QUrl& from, const QString& file);

signals:
    /// The file is there.
    void arrived(const QString& file);

private:
    QSet<QUrl> m_asked;
    PictureDownloader m_downloader;
};
