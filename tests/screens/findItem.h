/*
 * Searches a tree of Qt Quick items for what a test wants to look at or touch. Both ways of
 * searching skip an invisible item with everything below it, and return nullptr if nothing
 * matches. They differ in order: one asks a parent before its children, the other asks the
 * children first, from the front to the back.
 */
#pragma once

#include <QQuickItem>
#include <algorithm>
#include <functional>

using ItemMatch = std::function<bool(const QQuickItem&)>;

/// The first item that can be seen and matches.
inline QQuickItem* find(QQuickItem& item, const ItemMatch& matches) {
    if (!item.isVisible()) return nullptr;
    if (matches(item)) return &item;
    for (QQuickItem* child : item.childItems()) {
        if (QQuickItem* found = find(*child, matches)) return found;
    }
    return nullptr;
}

inline QQuickItem* find(QQuickItem& item, const char* property, const QString& value) {
    // An item without the property reads as an empty string, so a search for "" also finds items
    // that lack it.
    return find(item,
                [&](const QQuickItem& one) { return one.property(property).toString() == value; });
}

/// The one that lies above all others, which a finger would meet.
inline QQuickItem* findTopmost(QQuickItem& item, const ItemMatch& matches) {
    if (!item.isVisible()) return nullptr;
    QList<QQuickItem*> children = item.childItems();
    // Stable, because siblings of equal z are painted in the order of childItems: read backwards,
    // the later one comes first.
    std::ranges::stable_sort(children, {}, &QQuickItem::z);
    for (auto child = children.crbegin(); child != children.crend(); ++child) {
        if (QQuickItem* found = findTopmost(**child, matches)) return found;
    }
    return matches(item) ? &item : nullptr;
}
