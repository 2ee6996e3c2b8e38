#include "screens/dialogs/popups.h"

#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>
#include <ranges>

void closePopups(const QQuickWindow& window) {
    QList<QPointer<QObject>> popups;  // in the order in which they have opened
    for (const QQuickItem* overlay : window.contentItem()->childItems()) {
        if (!overlay->inherits("QQuickOverlay")) continue;
        for (const QQuickItem* item : overlay->childItems()) popups.append(item->parent());
    }
    for (QObject* popup : popups | std::views::reverse) {
        if (!popup || !popup->inherits("QQuickPopup")) continue;
        if (popup->property("closePolicy").toInt() == 0) continue;
        const bool isToolkits = popup->inherits("QQuickDialog");  // whose owner wants an answer
        QMetaObject::invokeMethod(popup, isToolkits ? "reject" : "close");
    }
}
