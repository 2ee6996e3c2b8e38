/*
 * Renders faces into images and keeps them in a cache under a name made of the whole request.
 * face() looks there first and paints only what is missing. enamel() gives the matching colours,
 * shifted by a turn that depends on the key alone.
 */
#include "screens/faces/FaceProvider.h"

#include <QCache>
#include <QPainter>

#include "screens/faces/Seed.h"
#include "screens/faces/facePainter.h"
#include "screens/faces/hue.h"

namespace {
constexpr int kCacheKilobytes = 48 * 1024;

QString nameOf(const FaceRequest& request) {
    // A new field of FaceRequest must join the name, or faces that differ only in it would share
    // an image. The picture counts by its cache key, not by its pixels.
    QStringList parts{request.key, request.category, QString::number(request.picture.cacheKey())};
    for (const double number :
         {double(request.figure), double(request.form), double(request.on),
          double(request.controls), request.size.width(), request.size.height(), request.radius,
          request.lip, request.stringY, request.stringFrom, request.amplitude, request.stringWidth,
          request.headroom, request.pixelRatio}) {
        // Six significant digits: 100.0001 and 100 give the same name.
        parts << QString::number(number);
    }
    // The separator keeps "ab", "c" apart from "a", "bc".
    return parts.join(QChar(0));
}
}  // namespace

QImage FaceProvider::face(const FaceRequest& request) {
    // Shared by all callers without a lock, so calls must not overlap.
    static QCache<QString, QImage> cache(kCacheKilobytes);
    const QString name = nameOf(request);
    if (const QImage* known = cache.object(name)) return *known;
    // At least one pixel, since an empty image can't be painted on.
    const QSize pixels = (request.size * request.pixelRatio).toSize().expandedTo({1, 1});
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    image.setDevicePixelRatio(request.pixelRatio);
    image.fill(Qt::transparent);
    {
        // The block ends the painter before the image is copied.
        QPainter painter(&image);
        paintFace(painter, request);
    }
    // The cache owns the copy and may drop it at once if it costs too much, so the local image is
    // returned. 150 by 60 pixels are 36000 bytes and cost 36.
    cache.insert(name, new QImage(image), int(image.sizeInBytes() / 1024) + 1);
    return image;
}

Enamel FaceProvider::enamel(const QString& key, const QString& category) {
    constexpr double step = 9.0;
    // pick(3) gives 0, 1 or 2, so the turn is -9, 0 or 9, the same for a key each time.
    const double turn = step * (Seed(key.toUtf8()).pick(3) - 1);
    const Enamel from = enamelOf(category);
    if (category == u"Amp") return from;
    return {turnHue(from.deep, turn), turnHue(from.ground, turn), turnHue(from.mid, turn),
            turnHue(from.form, turn), turnHue(from.line, turn),   turnHue(from.pale, turn)};
}
