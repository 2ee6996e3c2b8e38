/*
 * Fetches pictures from the web and keeps them as PNG files. Saving comes first and hands on an
 * empty image if it fails; the last step then either logs that or drops the cached picture and
 * emits arrived(). An address is remembered before its download starts, so one that failed isn't
 * asked again by the same object.
 */
#include "screens/packs/PackPictures.h"

#include <QBuffer>

#include "app/desktop/openInBrowser.h"
#include "core/debugOutput.h"
#include "core/files/files.h"
#include "screens/faces/UIImageCache.h"

// The PNG is made in memory first, so a picture that can't be encoded never touches the file.
bool keepPicture(const QImage& picture, const QString& file) {
    QByteArray png;
    QBuffer written(&png);
    return written.open(QIODevice::WriteOnly) && picture.save(&written, "PNG") &&
           writeWhole(file.toStdString(), {png.constData(), std::size_t(png.size())});
}

void PackPictures::fetch(const QUrl& from, const QString& file) {
    if (!isWebPage(from) || m_asked.contains(from)) return;
    m_asked.insert(from);
    m_downloader.fetch(
        from,
        [file](const QImage& picture) { return keepPicture(picture, file) ? picture : QImage(); },
        [this, file](const QImage& kept) {
            if (kept.isNull()) {
                return debugOutput(__FILE__, __LINE__, "No picture for %s", qPrintable(file));
            }
            // This goes before the signal, so that whoever reloads the file on arrived() doesn't
            // get the old cached picture.
            UIImageCache::sharedInstance().forget(file);
            emit arrived(file);
        });
}
