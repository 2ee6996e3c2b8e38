#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/theme/PaintedItem.h"

/// A string that swings the wider the further it is out of tune, and comes to rest when it isn't.
class TunerString : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal cents MEMBER m_cents NOTIFY changed)
    Q_PROPERTY(qreal glow MEMBER m_glow NOTIFY changed)  // 1: at rest, and green

public:
    explicit TunerString(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    void paintWave(QPainter& painter, qreal height, const QPen& pen) const;

    qreal m_cents = 0.0;
    qreal m_glow = 0.0;
};
