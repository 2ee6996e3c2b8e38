#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/theme/PaintedItem.h"

/// The picture of a treadle: one large plate with ribs that tilts with the value.
class TreadlePlate : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal value MEMBER m_value NOTIFY changed)
    /// From the side, turning round its hinge; else from above.
    Q_PROPERTY(bool hinged MEMBER m_hinged NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)
    Q_PROPERTY(QColor ribColor MEMBER m_ribColor NOTIFY changed)
    Q_PROPERTY(QColor lipColor MEMBER m_lipColor NOTIFY changed)

public:
    explicit TreadlePlate(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    void paintFromSide(QPainter& painter) const;
    void paintFromAbove(QPainter& painter) const;

    qreal m_value = 0.0;
    bool m_hinged = false;
    QColor m_color, m_ribColor, m_lipColor;
};
