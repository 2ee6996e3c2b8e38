/*
 * Serves tiles to rich text through image sources that carry all that is needed to draw them.
 * sourceOf() packs side, radius, name and address into an id, and requestImage() takes it apart
 * and lets CloudPictures draw.
 */
#include "screens/cloud/pictures/CloudTileProvider.h"

#include <QQmlEngine>

namespace {
const QString kTiles = QStringLiteral("cloud");

QString fromHex(const QString& hex) { return QByteArray::fromHex(hex.toLatin1()); }
}  // namespace

void CloudTileProvider::addTo(QQmlEngine& engine) {
    if (!engine.imageProvider(kTiles)) engine.addImageProvider(kTiles, new CloudTileProvider);
}

QString CloudTileProvider::sourceOf(const CloudTile& tile) {
    // Without the address the id stands for the face. The arrival changes the source, so the face
    // isn't reused for it.
    const QString address = CloudPictures::sharedInstance().has(tile) ? tile.address : "";
    // Hex digits contain no '-', which separates the parts.
    const QStringList parts{QString::number(tile.size.width()), QString::number(tile.radius),
                            tile.name.toUtf8().toHex(), address.toUtf8().toHex()};
    return "image://" + kTiles + '/' + parts.join('-');
}

QImage CloudTileProvider::requestImage(const QString& id, QSize* size, const QSize&) {
    const QStringList parts = id.split('-');
    if (parts.size() != 4) return {};
    // Only the width is in the id, so every tile is drawn as a square.
    const double side = parts[0].toDouble();
    const QImage tile = CloudPictures::sharedInstance().draw(
        {fromHex(parts[3]), fromHex(parts[2]), {side, side}, parts[1].toDouble()});
    if (size) *size = tile.size();
    return tile;
}
