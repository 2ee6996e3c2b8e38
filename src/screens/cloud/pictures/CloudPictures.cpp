/*
 * Fetches, caches and draws the pictures of tiles. has() looks into the cache and otherwise starts
 * a download, which shrinks the picture before it is stored; arrived() then lets the views draw
 * again. draw() goes through has(), so drawing a face in place of a missing picture is also what
 * requests it.
 */
#include "screens/cloud/pictures/CloudPictures.h"

#include <QGuiApplication>
#include <QPainter>
#include <bit>

#include "screens/faces/Face.h"

namespace {

constexpr unsigned kTileSide = 512;

/// Scaled to cover `size`, without what juts out.
QImage filling(const QImage& picture, QSize size) {
    // The largest part of the picture that has the shape of `size`. For a square out of 300 x 200
    // that is 200 x 200, from column 50 to 249. A very narrow shape could round to 0, hence the
    // least of 1.
    QRect part({0, 0}, size.scaled(picture.size(), Qt::KeepAspectRatio).expandedTo({1, 1}));
    part.moveCenter(picture.rect().center());
    return picture.copy(part & picture.rect())
        .scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

/// With a shorter side of `side`, and twice as long at most.
QImage shrunk(const QImage& picture, int side) {
    // With a side of 128, 600 x 400 becomes 192 x 128. 1000 x 100 would become 1280 x 128 and is
    // cut to its middle, 256 x 128.
    const QSize size = picture.size().scaled(side, side, Qt::KeepAspectRatioByExpanding);
    return filling(picture, size.boundedTo({2 * side, 2 * side}));
}

QImage faceOf(const CloudTile& tile) {
    FaceRequest face;
    face.key = tile.name;
    face.category = Face::categoryOfName(tile.name);
    face.figure = figureNamed(qPrintable(Face::figureOfName(tile.name)));
    face.size = tile.size;
    face.radius = tile.radius;
    face.lip = std::min(5.0, std::floor(tile.size.height() / 24.0));
    face.stringY = 0.49 * tile.size.height();
    face.amplitude = 0.24 * tile.size.height();
    face.stringWidth = tile.size.height() < 80.0 ? 1.5 : 2.0;
    face.pixelRatio = qApp->devicePixelRatio();
    return FaceProvider::face(face);
}

}  // namespace

CloudPictures& CloudPictures::sharedInstance() {
    static auto* const pictures = new CloudPictures(qApp);
    return *pictures;
}

/// In steps, so that a window that changes its size doesn't fetch all again.
CloudPictures::Key CloudPictures::keyOf(const CloudTile& tile) {
    const double side = std::max(tile.size.width(), tile.size.height()) * qApp->devicePixelRatio();
    // Rounded up to a power of two: a side of 150 pixels asks for 256, and so does one of 200.
    // Beyond 512 it stays at 512.
    return {tile.address, int(std::min(std::bit_ceil(unsigned(std::max(side, 1.0))), kTileSide))};
}

bool CloudPictures::has(const CloudTile& tile) {
    const Key key = keyOf(tile);
    if (m_pictures.object(key)) return true;
    if (tile.address.isEmpty() || m_underWay.contains(key) || m_failed.contains(tile.address)) {
        return false;
    }
    // Noted before the fetch, so that asking again meanwhile doesn't start a second one.
    m_underWay << key;
    m_downloader.fetch(
        tile.address, [side = key.second](const QImage& picture) { return shrunk(picture, side); },
        [this, key](const QImage& picture) {
            m_underWay.remove(key);
            if (picture.isNull()) return void(m_failed << key.first);
            // The cache owns the image and may drop others to make room. A dropped one is fetched
            // again when has() is next asked for it.
            m_pictures.insert(key, new QImage(picture), picture.sizeInBytes());
            emit arrived(key.first);
        });
    return false;
}

QImage CloudPictures::draw(const CloudTile& tile) {
    if (!has(tile)) return faceOf(tile);
    const double ratio = qApp->devicePixelRatio();
    QImage drawn((tile.size * ratio).toSize().expandedTo({1, 1}),
                 QImage::Format_ARGB32_Premultiplied);
    drawn.fill(Qt::transparent);
    QPainter painter(&drawn);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    // Not null, since has() has just found it and nothing was inserted since.
    painter.setBrush(filling(*m_pictures.object(keyOf(tile)), drawn.size()));
    painter.drawRoundedRect(drawn.rect(), tile.radius * ratio, tile.radius * ratio);
    painter.end();
    return drawn;
}
