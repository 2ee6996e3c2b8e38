#pragma once

#include <QtQml/qqmlregistration.h>

#include <QLineF>
#include <QRectF>
#include <QVariantList>

#include "screens/touch/FingerArea.h"
#include "screens/touch/KnobGesture.h"
#include "screens/touch/KnobValue.h"

/// The touch area of a knob. Holds its value and asks for new ones with `moved`.
class KnobTouch : public FingerArea {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal value READ value WRITE setValue NOTIFY positionChanged)
    Q_PROPERTY(qreal from MEMBER m_from WRITE setFrom)
    Q_PROPERTY(qreal to MEMBER m_to WRITE setTo)
    /// The values of a stepped knob, evenly spread over its way; none: smooth.
    Q_PROPERTY(QList<qreal> stops READ stops WRITE setStops)
    /// What a double tap brings back; NaN: nothing.
    Q_PROPERTY(qreal defaultValue MEMBER m_defaultValue)
    /// The text of the setting "Main.KnobControlMethod", read when a touch begins.
    Q_PROPERTY(QString method MEMBER m_method)
    /// Where the knob itself lies in this area.
    Q_PROPERTY(QRectF dial MEMBER m_dial)
    /// 0 at the left stop, 1 at the right one.
    Q_PROPERTY(qreal position READ position NOTIFY positionChanged)
    /// Lines of {x1, y1, x2, y2}, in this area; none when the method has no guide.
    Q_PROPERTY(QVariantList guide READ guide NOTIFY guideChanged)

public:
    using FingerArea::FingerArea;

    qreal value() const;
    void setValue(qreal value);
    void setFrom(qreal from);
    void setTo(qreal to);
    QList<qreal> stops() const { return m_stops; }
    void setStops(const QList<qreal>& stops);
    qreal position() const { return m_knob.position(); }
    QVariantList guide() const;

    /// Where a value lies on the knob's way.
    Q_INVOKABLE qreal positionOf(qreal value) const;
    /// By keyboard or wheel: one stop, or `way` of the whole range.
    Q_INVOKABLE void nudge(qreal way);

signals:
    void positionChanged();
    void guideChanged();
    void moved(qreal value);

protected:
    void began(QPointF at, double now) override;
    void moved(QPointF at, double now) override;
    void ended() override;
    void onDoubleTap() override;
    bool isFine() const override { return true; }
    bool givesUp() const override { return m_gesture.hasLeft(); }
    void wheelEvent(QWheelEvent* event) override;

private:
    double toKnob(double value) const;
    void show(double value);
    void report(double before);

    KnobValue m_knob;
    KnobGesture m_gesture;
    QList<qreal> m_stops;
    QRectF m_dial;
    QString m_method = QStringLiteral("AutoDetect");
    qreal m_asked = 0.0;  // by the owner, kept for when range or stops follow
    qreal m_from = 0.0;
    qreal m_to = 1.0;
    qreal m_defaultValue = qQNaN();
};
