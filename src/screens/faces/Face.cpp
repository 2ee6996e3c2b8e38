/*
 * Shows an effect's face and cross-fades when the key changes. The setters fill m_request; paint
 * completes a copy with size, picture and pixel ratio and gets the image from FaceProvider. For a
 * fade, setKey keeps the last image in m_leaving, m_fade drives the repaints, and its end lets
 * that image go.
 */
#include "screens/faces/Face.h"

#include <QPainter>
#include <QQuickWindow>

#include "screens/faces/UIImageCache.h"

namespace {
// The remainder at each step keeps the sum from overflowing and from going negative, so it can
// serve as an index. "A" gives 7 * 31 + 65 = 282, hence category 0, "NG", and figure 2, "phaser".
int hashOf(const QString& name) {
    int sum = 7;
    for (const QChar letter : name) sum = (sum * 31 + letter.unicode()) % 1000003;
    return sum;
}
}  // namespace

QString Face::categoryOfName(const QString& name) {
    constexpr const char* kCategories[] = {"NG", "FILT", "STOMP", "MOD", "DLY", "RVB"};
    return kCategories[hashOf(name) % std::size(kCategories)];
}

QString Face::figureOfName(const QString& name) {
    constexpr const char* kFigures[] = {"plate",  "chorus",  "phaser", "spring",
                                        "rotary", "flanger", "tremolo"};
    return kFigures[hashOf(name) % std::size(kFigures)];
}

Face::Face(QQuickItem* parent) : PaintedItem(parent) {
    connect(&UIImageCache::sharedInstance(), &UIImageCache::loaded, this,
            [this](const QString& file) {
                // paint asks the cache again, so a repaint is enough to show the picture.
                if (file == m_picture) update();
            });
    m_fade.setStartValue(0.0);
    m_fade.setEndValue(1.0);
    connect(&m_fade, &QVariantAnimation::valueChanged, this, [this] { update(); });
    connect(&m_fade, &QVariantAnimation::finished, this, [this] { m_leaving = {}; });
}

void Face::setKey(const QString& to) {
    // m_painted is filled only by a paint with a fade time, so without one there is nothing to
    // fade from.
    if (to != key() && isVisible() && !m_painted.isNull()) {
        m_leaving = m_painted;
        // start() does nothing on a running animation, so a second change during a fade needs the
        // stop to begin again at 0.
        m_fade.stop();
        m_fade.setDuration(m_fadeTime);
        m_fade.start();
    }
    change(m_request.key, to);
}

void Face::paint(QPainter* painter) {
    FaceRequest request = m_request;
    request.size = size();
    request.picture = UIImageCache::sharedInstance().imageNamed(m_picture);
    request.pixelRatio = window() ? window()->effectiveDevicePixelRatio() : 1.0;
    const QImage face = FaceProvider::face(request);
    if (m_fadeTime > 0) m_painted = face;
    // Only the heights must agree; a leaving face of another width is stretched to the item.
    if (!m_leaving.isNull() && m_leaving.height() == face.height()) {
        // Added to each other, so that what is opaque in both stays so.
        const double way = m_fade.currentValue().toDouble();
        painter->setOpacity(1.0 - way);
        painter->drawImage(boundingRect(), m_leaving);
        painter->setOpacity(way);
        // At a quarter of the way, opaque pixels add up to 0.75 + 0.25 = 1; painting one over the
        // other would leave about 0.81.
        painter->setCompositionMode(QPainter::CompositionMode_Plus);
    }
    painter->drawImage(QPointF(0, 0), face);
}
