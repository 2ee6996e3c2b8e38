#pragma once

#include <QtQml/qqmlregistration.h>

#include <QElapsedTimer>
#include <QQuickItem>
#include <QTimer>

/// Follows one finger, or the left mouse button, from press to release, also outside its bounds and
/// inside a list that scrolls. Two areas can be held by two fingers at once.
class FingerArea : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool pressed READ isPressed NOTIFY pressedChanged)
    /// Where the finger is, in this item.
    Q_PROPERTY(QPointF finger READ finger NOTIFY fingerChanged)
    /// Where a list scrolls, a quick stroke belongs to the list, and only a finger that rested for
    /// 0.25 s drags. A mouse drags at once.
    Q_PROPERTY(bool restsFirst MEMBER m_restsFirst WRITE setRestsFirst)
    /// Fingers that began on a control beside it and slid away come here.
    Q_PROPERTY(bool takesSlides MEMBER m_takesSlides)
    /// It appears for the second tap of two, and so takes it at once.
    Q_PROPERTY(bool awaited MEMBER m_awaited)

public:
    explicit FingerArea(QQuickItem* parent = nullptr);

    void setRestsFirst(bool restsFirst);
    bool isPressed() const { return m_pressed; }
    QPointF finger() const { return m_finger; }
    /// What it lies on means something else now: the finger, or the first tap of two, counts no
    /// more.
    Q_INVOKABLE void letGo();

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
    /// Sets a value that a tap mustn't change: it follows the finger once that has begun to push.
    virtual bool isFine() const { return false; }
    /// The finger means something else, and whoever lies around may have it.
    virtual bool givesUp() const { return false; }

    /// Somebody else, such as a pedal, sets the value below the finger, which goes on from there.
    bool isOvertaken() const { return m_pressed && !m_isAsking; }
    /// While the owner is asked for a value: what it sets then is its answer.
    bool m_isAsking = false;

    void itemChange(ItemChange change, const ItemChangeData& data) override;
    void touchEvent(QTouchEvent* event) override;
    void touchUngrabEvent() override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseUngrabEvent() override;

private:
    void keepFinger(bool keeps);
    void follow(QPointerEvent& event, const QEventPoint& finger);
    void press(QPointF at);
    void drag(QPointF at);
    void release(bool cancelled);
    bool isPush() const;

    QElapsedTimer m_clock;
    QPointF m_finger;
    QPointF m_start, m_inWindow;  // both in the window
    qint64 m_startTime = 0;
    qint64 m_lastTap = -1'000'000;
    QPointF m_lastTapAt;
    int m_touchId = -1;
    bool m_pressed = false;
    bool m_wandered = false;
    bool m_scrolls = false;
    QTimer m_rest;
    bool m_restsFirst = false;
    bool m_takesSlides = false;
    bool m_awaited = false;
};
