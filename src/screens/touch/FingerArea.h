#pragma once

#include <QtQml/qqmlregistration.h>

#include <QElapsedTimer>
#include <QQuickItem>

/// Follows one finger, or the left mouse button, from press to release, also outside its bounds and
/// inside a list that scrolls. Two areas can be held by two fingers at once.
class FingerArea : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool pressed READ isPressed NOTIFY pressedChanged)
    /// Where the finger is, in this item.
    Q_PROPERTY(QPointF finger READ finger NOTIFY fingerChanged)

public:
    explicit FingerArea(QQuickItem* parent = nullptr);

    bool isPressed() const { return m_pressed; }
    QPointF finger() const { return m_finger; }

signals:
    void pressedChanged();
    void fingerChanged();
    void tapped();
    void doubleTapped();

protected:
    /// `now` is in seconds.
    virtual void began(QPointF at, double now);
    virtual void moved(QPointF at, double now);
    virtual void ended();
    /// Comes before `ended` of the second tap.
    virtual void onDoubleTap() {}

    void touchEvent(QTouchEvent* event) override;
    void touchUngrabEvent() override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseUngrabEvent() override;

private:
    void press(QPointF at);
    void drag(QPointF at);
    void release(bool cancelled);
    bool isTap() const;

    QElapsedTimer m_clock;
    QPointF m_finger;
    QPointF m_start, m_inWindow;  // both in the window
    qint64 m_startTime = 0;
    qint64 m_lastTap = -1'000'000;
    QPointF m_lastTapAt;
    int m_touchId = -1;
    bool m_pressed = false;
    bool m_wandered = false;
};
