#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/theme/PaintedItem.h"

/// A stretch of a scale of tempos, brightest where it is read.
class TempoScale : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal tempo MEMBER m_tempo NOTIFY changed)      // in the middle
    Q_PROPERTY(qreal spacing MEMBER m_spacing NOTIFY changed)  // from one to the next
    Q_PROPERTY(int from MEMBER m_from NOTIFY changed)
    Q_PROPERTY(int to MEMBER m_to NOTIFY changed)
    Q_PROPERTY(QFont font MEMBER m_font NOTIFY changed)

public:
    explicit TempoScale(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    void paintTempo(QPainter& painter, int tempo, qreal x) const;

    qreal m_tempo = 60.0;
    qreal m_spacing = 16.0;
    int m_from = 40;
    int m_to = 400;
    QFont m_font;
};
