#include "screens/touch/FingerArea.h"

#include <QGuiApplication>
#include <QStyleHints>

namespace {
constexpr double kTapRadius = 12.0;  // pixels that a tapping finger may slip

bool near(QPointF a, QPointF b, double radius) { return (a - b).manhattanLength() <= radius; }
}  // namespace

FingerArea::FingerArea(QQuickItem* parent) : QQuickItem(parent) {
    setAcceptedMouseButtons(Qt::LeftButton);
    setAcceptTouchEvents(true);
    setKeepMouseGrab(true);
    setKeepTouchGrab(true);
    m_clock.start();
}

void FingerArea::began(QPointF, double) {}
void FingerArea::moved(QPointF, double) {}
void FingerArea::ended() {}

void FingerArea::press(QPointF at) {
    m_finger = at;
    m_start = m_inWindow = mapToScene(at);
    m_startTime = m_clock.elapsed();
    m_pressed = true;
    m_wandered = false;
    forceActiveFocus(Qt::MouseFocusReason);
    began(at, m_startTime / 1000.0);
    emit fingerChanged();
    emit pressedChanged();
}

void FingerArea::drag(QPointF at) {
    // An item that goes along with the finger would take it for resting.
    const QPointF inWindow = mapToScene(at);
    if (at == m_finger && inWindow == m_inWindow) return;
    m_finger = at;
    m_inWindow = inWindow;
    m_wandered = m_wandered || !near(inWindow, m_start, kTapRadius);
    emit fingerChanged();
    moved(at, m_clock.elapsed() / 1000.0);
}

bool FingerArea::isTap() const {
    return !m_wandered && m_clock.elapsed() - m_startTime <
                              QGuiApplication::styleHints()->mousePressAndHoldInterval();
}

void FingerArea::release(bool cancelled) {
    if (!m_pressed) return;
    if (!cancelled && isTap()) {
        const int interval = QGuiApplication::styleHints()->mouseDoubleClickInterval();
        const bool second =
            m_startTime - m_lastTap < interval && near(m_start, m_lastTapAt, 3 * kTapRadius);
        m_lastTapAt = m_start;
        if (second) {
            onDoubleTap();
            emit doubleTapped();
        } else {
            emit tapped();
        }
        // Only now: while the first tap builds a panel, the second one waits in the queue.
        m_lastTap = second ? -1'000'000 : m_clock.elapsed();
    }
    m_pressed = false;
    m_touchId = -1;
    ended();
    emit pressedChanged();
}

void FingerArea::touchEvent(QTouchEvent* event) {
    if (event->type() == QEvent::TouchCancel) return release(true);
    for (const QEventPoint& point : event->points()) {
        if (point.state() == QEventPoint::Pressed && !m_pressed) {
            m_touchId = point.id();
            press(point.position());
        } else if (m_pressed && point.id() == m_touchId) {
            drag(point.position());
            if (point.state() == QEventPoint::Released) release(false);
        }
    }
    event->accept();
}

void FingerArea::touchUngrabEvent() {
    if (m_touchId >= 0) release(true);
}

void FingerArea::mousePressEvent(QMouseEvent* event) {
    if (!m_pressed) press(event->position());
}

void FingerArea::mouseMoveEvent(QMouseEvent* event) {
    if (m_pressed && m_touchId < 0) drag(event->position());
}

void FingerArea::mouseReleaseEvent(QMouseEvent* event) {
    if (m_touchId >= 0) return;
    if (m_pressed) drag(event->position());
    release(false);
}

void FingerArea::mouseDoubleClickEvent(QMouseEvent*) {}  // the press before it has been counted

void FingerArea::mouseUngrabEvent() {
    if (m_touchId < 0) release(true);
}
