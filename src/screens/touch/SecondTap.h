#pragma once

#include <QObject>
#include <QPointF>
#include <QPointer>
#include <QQuickWindow>

class QPointerEvent;

/// Many players tap twice where once is enough. When the first tap closed a panel, this keeps the
/// second from the control that came to light below.
class SecondTap : public QObject {
public:
    explicit SecondTap(QQuickWindow& window);

private:
    bool eventFilter(QObject* window, QEvent* event) override;
    bool isLate(const QPointerEvent& press) const;
    void remember(const QPointerEvent& release);

    bool m_hasTapped = false;
    QPointer<QQuickItem> m_tapped;
    QPointF m_at;
    quint64 m_timeMs = 0;
    bool m_isLate = false;
};
