#include "screens/touch/SecondTap.h"

#include <QGuiApplication>
#include <QPointerEvent>
#include <QQuickItem>
#include <QStyleHints>

namespace {
constexpr double kTapRadius = 36.0;  // pixels between the taps
}

SecondTap::SecondTap(QQuickWindow& window) { window.installEventFilter(this); }

bool SecondTap::eventFilter(QObject*, QEvent* event) {
    if (!event->isPointerEvent()) return false;
    const auto& finger = static_cast<const QPointerEvent&>(*event);
    if (finger.isBeginEvent()) m_isLate = isLate(finger);
    const bool keeps = m_isLate;
    if (finger.isEndEvent()) {
        if (!m_isLate) remember(finger);
        m_isLate = false;
    }
    if (keeps) event->accept();  // or a touch would come again as a click
    return keeps;
}

bool SecondTap::isLate(const QPointerEvent& press) const {
    const auto interval =
        static_cast<quint64>(QGuiApplication::styleHints()->mouseDoubleClickInterval());
    return m_hasTapped && !(m_tapped && m_tapped->isVisible()) &&
           press.timestamp() < m_timeMs + interval &&
           (press.points().first().globalPosition() - m_at).manhattanLength() <= kTapRadius;
}

/// What is gone by now was closed by the press, and the next tap is meant for what lies there.
void SecondTap::remember(const QPointerEvent& release) {
    m_tapped = qobject_cast<QQuickItem*>(release.exclusiveGrabber(release.points().first()));
    m_hasTapped = m_tapped && m_tapped->isVisible();
    m_at = release.points().first().globalPosition();
    m_timeMs = release.timestamp();
}
