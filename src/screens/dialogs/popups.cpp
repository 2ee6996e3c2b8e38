#include "screens/dialogs/popups.h"

#include <QQuickWindow>
#include <algorithm>
#include <ranges>

namespace {

/// All popups lie in one item, which the toolkit makes for the first.
QQuickItem* overlayOf(const QQuickWindow& window) {
    const QList<QQuickItem*> items = window.contentItem()->childItems();
    const auto overlay = std::ranges::find_if(
        items, [](const QQuickItem* item) { return item->inherits("QQuickOverlay"); });
    return overlay == items.end() ? nullptr : *overlay;
}

/// Null for what else lies there.
QObject* popupOf(const QQuickItem& item) {
    return item.parent() && item.parent()->inherits("QQuickPopup") ? item.parent() : nullptr;
}

bool isOfWork(const QObject& popup) { return popup.property("closePolicy").toInt() == 0; }

}  // namespace

void closePopups(const QQuickWindow& window) {
    const QQuickItem* overlay = overlayOf(window);
    if (!overlay) return;
    QList<QPointer<QObject>> popups;  // in the order in which they have opened
    for (const QQuickItem* item : overlay->childItems()) popups.append(popupOf(*item));
    for (QObject* popup : popups | std::views::reverse) {
        if (!popup || isOfWork(*popup)) continue;
        const bool isToolkits = popup->inherits("QQuickDialog");  // whose owner wants an answer
        QMetaObject::invokeMethod(popup, isToolkits ? "reject" : "close");
    }
}

PopupsAside::PopupsAside(const QQuickWindow& window)
    : m_overlay(overlayOf(window)), m_focused(window.activeFocusItem()) {
    m_hidden.setVisible(false);
    m_hidden.setParentItem(window.contentItem());
    if (!m_overlay) return;
    take(Which::All);
    // Queued: what is told of as a new child isn't whole yet.
    QObject::connect(
        m_overlay, &QQuickItem::childrenChanged, &m_hidden, [this] { take(Which::OfWork); },
        Qt::QueuedConnection);
}

PopupsAside::~PopupsAside() {
    const bool hadFocus = m_focused && m_hidden.isAncestorOf(m_focused);
    for (QQuickItem* item : m_hidden.childItems()) item->setParentItem(m_overlay);
    if (hadFocus) m_focused->forceActiveFocus();
}

void PopupsAside::take(Which which) {
    QQuickItem* below = nullptr;
    for (QQuickItem* item : m_overlay->childItems()) {
        const QObject* popup = popupOf(*item);
        if (popup && (which == Which::All || isOfWork(*popup))) {
            if (below && popup->property("dim").toBool()) below->setParentItem(&m_hidden);
            item->setFocus(false);
            item->setParentItem(&m_hidden);
        }
        below = item;
    }
}
