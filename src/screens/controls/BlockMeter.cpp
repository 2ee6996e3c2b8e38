/*
 * Draws a level as a row of blocks. setLevel stores the level but asks for a repaint only when
 * lit() gives another count, and paint takes its count from the same lit(), so the two can't
 * disagree.
 */
#include "screens/controls/BlockMeter.h"

#include <QPainter>
#include <algorithm>

#include "screens/theme/palette.h"

namespace {
// Counted from the left: of 30 blocks, 29 is rec, 25 to 28 are warn and the rest are good.
QColor colorOf(int block) {
    if (block == BlockMeter::kBlocks - 1) return palette::rec;
    return block >= BlockMeter::kBlocks - 5 ? palette::warn : palette::good;
}
}  // namespace

// Rounds down: 0.5 lights 15 blocks, 0.99 lights 29, and the last needs a full 1.0.
int BlockMeter::lit() const { return static_cast<int>(std::clamp(m_level, 0.0, 1.0) * kBlocks); }

void BlockMeter::setLevel(qreal level) {
    // Negated so that NaN, which fails each comparison, becomes 0 too instead of reaching the cast
    // in lit().
    if (!(level >= 0.0)) level = 0.0;
    const int before = lit();
    m_level = level;
    if (lit() == before) return;
    update();
    emit levelChanged();
}

void BlockMeter::paint(QPainter* painter) {
    const double slot = width() / kBlocks;
    painter->setPen(Qt::NoPen);
    painter->setRenderHint(QPainter::Antialiasing);
    for (int block = 0; block < kBlocks; ++block) {
        // On whole pixels, or the narrow gaps blur.
        const double left = std::round(slot * block);
        const double right = std::round(slot * (block + 1) - std::max(1.0, 0.1 * slot));
        const QColor color = m_isHeard ? colorOf(block) : QColor(palette::soft);
        painter->setBrush(block < lit() ? color : QColor(palette::edge));
        painter->drawRoundedRect(QRectF(left, 0, right - left, height()), 2, 2);
    }
}
