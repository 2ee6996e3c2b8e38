#include "screens/touch/FingerArea.h"

#include <QGuiApplication>
#include <QStyleHints>

#include "screens/touch/TapLaw.h"

FingerArea::FingerArea(QQuickItem* parent) : QQuickItem(parent) {
    setAcceptedMouseButtons(Qt::LeftButton);
    setAcceptTouchEvents(true);
    keepFinger(true);
    m_clock.start();
    m_rest.setSingleShot(true);
    m_rest.setInterval(250);
    m_rest.callOnTimeout(this, [this] { keepFinger(true); });
}

/// A list asks for either before it steals a finger.
void FingerArea::keepFinger(bool keeps) {
    setKeepMouseGrab(keeps);
    setKeepTouchGrab(keeps);
}

void FingerArea::setRestsFirst(bool restsFirst) {
    m_restsFirst = restsFirst;
    keepFinger(!restsFirst);
}

void FingerArea::began(QPointF, double) {}
void FingerArea::moved(QPointF, double) {}
void FingerArea::ended() {}

void FingerArea::press(QPointF at) {
    m_finger = at;
    m_start = m_inWindow = mapToScene(at);
    m_startTime = m_clock.elapsed();
    m_pressed = true;
    m_wandered = m_scrolls = false;
    forceActiveFocus(Qt::MouseFocusReason);
    began(at, m_startTime / 1000.0);
    emit fingerChanged();
    emit pressedChanged();
}

/// A finger rolls a little while it taps, and a level mustn't follow that: two pushes would look
/// like a double tap, which sets it back.
bool FingerArea::isPush() const {
    constexpr double kRolls = 4.0;
    return isFine() && (!m_rest.isActive() || QLineF(m_start, m_inWindow).length() > kRolls);
}

void FingerArea::drag(QPointF at) {
    // An item that goes along with the finger would take it for resting.
    const QPointF inWindow = mapToScene(at);
    if (at == m_finger && inWindow == m_inWindow) return;
    m_finger = at;
    m_inWindow = inWindow;
    if (!m_wandered && (hasSlid(m_start, inWindow) || isPush())) {
        m_wandered = true;
        const QPointF way = inWindow - m_start;
        m_scrolls = !keepTouchGrab() && std::abs(way.x()) > std::abs(way.y()) && slideTaker(*this);
        m_scrolls ? m_rest.stop() : keepFinger(true);
    }
    if (m_scrolls) return;  // the list takes it with its next step
    emit fingerChanged();
    if (m_wandered || !isFine()) moved(at, m_clock.elapsed() / 1000.0);
}

void FingerArea::release(bool cancelled) {
    if (!m_pressed) return;
    const QStyleHints& hints = *QGuiApplication::styleHints();
    const bool isTap = !cancelled && !m_wandered &&
                       m_clock.elapsed() - m_startTime < hints.mousePressAndHoldInterval();
    const bool second = isTap && m_startTime - m_lastTap < hints.mouseDoubleClickInterval() &&
                        isSamePlace(m_start, m_lastTapAt);
    if (second) {
        onDoubleTap();
        emit doubleTapped();
    } else if (isTap) {
        emit tapped();
    }
    m_lastTapAt = m_start;
    // Only now: while the first tap builds a panel, the second one waits in the queue.
    m_lastTap = isTap && !second ? m_clock.elapsed() : -1'000'000;
    m_pressed = false;
    m_touchId = -1;
    m_rest.stop();
    keepFinger(!m_restsFirst);
    ended();
    emit pressedChanged();
}

void FingerArea::letGo() {
    release(true);
    m_lastTap = -1'000'000;
    ungrabTouchPoints();
    ungrabMouse();
}

/// Also a finger that another control has given up on its way.
void FingerArea::follow(QPointerEvent& event, const QEventPoint& finger) {
    const bool begins = finger.state() == QEventPoint::Pressed;
    if (!m_pressed && !begins && !m_takesSlides) return;
    if (!m_pressed) press(begins ? finger.position() : mapFromScene(finger.scenePressPosition()));
    if (begins && m_touchId < 0) keepFinger(true);
    if (begins) return m_rest.start();
    drag(finger.position());
    if (finger.state() == QEventPoint::Released) return release(false);
    QQuickItem* taker = givesUp() ? slideTaker(*this) : nullptr;
    if (taker) event.setExclusiveGrabber(finger, taker);
}

/// A second finger may lead to another screen: the toolkit then takes the first one from what it
/// hides, and doesn't tell.
void FingerArea::itemChange(ItemChange change, const ItemChangeData& data) {
    QQuickItem::itemChange(change, data);
    if (change == ItemVisibleHasChanged && !data.boolValue) release(true);
}

void FingerArea::touchEvent(QTouchEvent* event) {
    if (event->type() == QEvent::TouchCancel) return release(true);
    for (const QEventPoint& finger : event->points()) {
        const bool isMine =
            finger.state() == QEventPoint::Pressed || event->exclusiveGrabber(finger) == this;
        if (!m_pressed && isMine) m_touchId = finger.id();
        if (finger.id() == m_touchId) follow(*event, finger);
    }
    event->accept();
}

void FingerArea::touchUngrabEvent() {
    if (m_touchId >= 0) release(true);
}

void FingerArea::mousePressEvent(QMouseEvent* event) {
    if (!m_pressed) follow(*event, event->points().first());
}

void FingerArea::mouseMoveEvent(QMouseEvent* event) {
    if (m_touchId < 0) follow(*event, event->points().first());
}

void FingerArea::mouseReleaseEvent(QMouseEvent* event) {
    if (m_touchId < 0) follow(*event, event->points().first());
}

void FingerArea::mouseDoubleClickEvent(QMouseEvent*) {}  // the press before it has been counted

void FingerArea::mouseUngrabEvent() {
    if (m_touchId < 0) release(true);
}
