#pragma once

#include <QPointer>
#include <QQuickWindow>
#include <vector>

/// Something in a window that takes a finger, and where it can be seen there.
struct Target {
    QPointer<QQuickItem> item;
    QRectF seen;
};

/// All of them, the front one first.
std::vector<Target> targetsIn(const QQuickWindow& window);
QQuickItem* frontTarget(const std::vector<Target>& targets, QPointF at);
