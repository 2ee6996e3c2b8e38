/*
 * Keeps up to twelve pictures by file name. Each is read in a pool thread and handed back to the
 * cache's own thread, where it is stored and announced by `loaded`. A lookup never waits: it
 * returns what is there and starts the read for a file it doesn't know.
 */
#include "screens/faces/UIImageCache.h"

#include <QFile>
#include <QImageReader>
#include <QThreadPool>
#include <algorithm>

namespace {
constexpr QSize kPanel(1280, 800);
constexpr int kMostSide = 8192;
}  // namespace

UIImageCache& UIImageCache::sharedInstance() {
    static UIImageCache cache;
    return cache;
}

QImage UIImageCache::imageNamed(const QString& file) {
    if (file.isEmpty()) return {};
    if (const QImage* known = m_cache.object(file)) return *known;
    // A null picture holds the place, so later calls neither start a second read nor try a failed
    // file again.
    m_cache.insert(file, new QImage);  // asked for once
    read(file);
    return {};
}

void UIImageCache::forget(const QString& file) { m_cache.remove(file); }

void UIImageCache::readAllAgain() {
    for (const QString& file : m_cache.keys()) read(file);
}

void UIImageCache::read(const QString& file) {
    QThreadPool::globalInstance()->start([this, file] {
        QFile picture(file);
        const QImage image = decode(picture);
        QMetaObject::invokeMethod(this, [this, file, image] {
            if (image.isNull()) return;
            m_cache.insert(file, new QImage(image));
            emit loaded(file);
        });
    });
}

QImage UIImageCache::decode(QIODevice& from) {
    if (!from.isOpen() && !from.open(QIODevice::ReadOnly)) return {};
    QImageReader reader(&from);
    reader.setAutoTransform(true);  // cameras store upright photos lying
    const QByteArray format = reader.format();
    const QSize size = reader.size();
    if (format != "png" && format != "jpeg") return {};
    if (size.isEmpty() || std::max(size.width(), size.height()) > kMostSide) return {};
    // Only shrinks: 4000 by 3000 becomes 1280 by 960, which still covers the panel.
    const QSize fit = size.scaled(kPanel, Qt::KeepAspectRatioByExpanding);
    if (fit.width() < size.width()) reader.setScaledSize(fit);
    return reader.read();
}
