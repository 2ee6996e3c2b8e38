#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/touch/FingerArea.h"
#include "screens/touch/TreadleGesture.h"

/// The touch area of a treadle: all of it. Asks for new values from 0 to 1.
class TreadleTouch : public FingerArea {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal value MEMBER m_value WRITE setValue)
    Q_PROPERTY(bool hinged MEMBER m_hinged)

public:
    using FingerArea::FingerArea;

    void setValue(qreal value);

signals:
    void moved(qreal value);

protected:
    void began(QPointF at, double now) override;
    void moved(QPointF at, double now) override;
    bool isFine() const override { return true; }

private:
    void hold(QPointF at);

    TreadleGesture m_gesture;
    QPointF m_start;
    bool m_pushes = false;
    qreal m_value = 0.0;
    bool m_hinged = false;
};
