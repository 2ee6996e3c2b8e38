#include "screens/music/CoverProvider.h"

#include <QBuffer>
#include <QPainter>
#include <QQmlEngine>

#include "media/library/MusicItem.h"
#include "screens/faces/UIImageCache.h"

namespace {

const QString kCovers = QStringLiteral("cover");
constexpr int kUsualSide = 256;

}  // namespace

void CoverProvider::addTo(QQmlEngine& engine) {
    // The engine takes ownership of the provider. The test lets several callers ask for it without
    // replacing the one in use.
    if (!engine.imageProvider(kCovers)) engine.addImageProvider(kCovers, new CoverProvider);
}

QString CoverProvider::addressOf(const std::filesystem::path& song) {
    return "image://" + kCovers + '/' +
           QByteArray(song.c_str()).toHex();  // a name may be any bytes
}

QImage CoverProvider::requestImage(const QString& id, QSize* size, const QSize& wanted) {
    const std::string song = QByteArray::fromHex(id.toLatin1()).toStdString();
    QBuffer bytes;
    bytes.setData(QByteArray::fromStdString(MusicItem::artworkOf(song)));
    const QImage picture = UIImageCache::decode(bytes);
    // No artwork, or none that can be decoded, gives a null image, which QML treats as a failed
    // load.
    if (picture.isNull()) return {};

    // Only the width that was asked for counts, as the cover is square; without one it is 256.
    const int side = wanted.width() > 0 ? wanted.width() : kUsualSide;
    QImage cover(side, side, QImage::Format_ARGB32_Premultiplied);
    cover.fill(Qt::transparent);
    QPainter painter(&cover);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    // The picture fills the square and keeps its shape: 300 x 200 becomes 384 x 256 for a side of
    // 256. The brush starts at the top left, so the surplus falls off at the right or the bottom.
    painter.setBrush(
        picture.scaled(cover.size(), Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation));
    painter.drawRoundedRect(cover.rect(), side / 6.0, side / 6.0);
    painter.end();
    if (size) *size = cover.size();
    return cover;
}
