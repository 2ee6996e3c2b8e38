#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/theme/PaintedItem.h"

/// The pick as an item, centred in it: filled, as an outline, or with a halo that lifts it off its
/// ground.
class Pick : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)
    Q_PROPERTY(QColor borderColor MEMBER m_borderColor NOTIFY changed)
    Q_PROPERTY(qreal borderWidth MEMBER m_borderWidth NOTIFY changed)
    Q_PROPERTY(QColor haloColor MEMBER m_haloColor NOTIFY changed)
    Q_PROPERTY(qreal haloWidth MEMBER m_haloWidth NOTIFY changed)
    /// The box of the pick itself; 0: what border and halo leave of the item.
    Q_PROPERTY(qreal size MEMBER m_size NOTIFY changed)
    /// Where the tip points: 0 up, 90 right, 180 down.
    Q_PROPERTY(qreal direction MEMBER m_direction NOTIFY changed)

public:
    explicit Pick(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    QColor m_color;
    QColor m_borderColor = Qt::transparent;
    QColor m_haloColor = Qt::transparent;
    qreal m_borderWidth = 0.0;
    qreal m_haloWidth = 0.0;
    qreal m_size = 0.0;
    qreal m_direction = 180.0;
};
