#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/theme/PaintedItem.h"

/// The picture of a knob: dark cap, pick at the rim, arc of light, dots for preset and stops.
class KnobDial : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal position MEMBER m_position NOTIFY changed)
    /// Where the arc begins: 0 at the left stop, 0.5 for values with a centre.
    Q_PROPERTY(qreal origin MEMBER m_origin NOTIFY changed)
    /// The preset's value as a small dot; below 0: none.
    Q_PROPERTY(qreal presetPosition MEMBER m_presetPosition NOTIFY changed)
    Q_PROPERTY(int stops MEMBER m_stops NOTIFY changed)
    /// Without the dots of the stops, which lie outside.
    Q_PROPERTY(qreal diameter MEMBER m_diameter NOTIFY changed)
    Q_PROPERTY(QColor arcColor MEMBER m_arcColor NOTIFY changed)
    Q_PROPERTY(QColor pickColor MEMBER m_pickColor NOTIFY changed)
    Q_PROPERTY(QColor capColor MEMBER m_capColor NOTIFY changed)

public:
    explicit KnobDial(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    void paintArc(QPainter& painter) const;
    void paintCap(QPainter& painter) const;
    void paintStops(QPainter& painter) const;
    QPointF onCircle(double position, double radius) const;

    qreal m_position = 0.0;
    qreal m_origin = 0.0;
    qreal m_presetPosition = -1.0;
    qreal m_diameter = 92.0;
    int m_stops = 0;
    QColor m_arcColor, m_pickColor, m_capColor;
};
