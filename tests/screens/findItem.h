#pragma once

#include <QQuickItem>

/// The first item that can be seen and whose property has this value.
inline QQuickItem* find(QQuickItem& item, const char* property, const QString& value) {
    if (!item.isVisible()) return nullptr;
    if (item.property(property).toString() == value) return &item;
    for (QQuickItem* child : item.childItems()) {
        if (QQuickItem* found = find(*child, property, value)) return found;
    }
    return nullptr;
}
