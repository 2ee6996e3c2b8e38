#include "app/control/PageTurnerKeys.h"

#include <QGuiApplication>
#include <QKeyEvent>

#include "control/accessories/Accessory.h"

namespace {

const std::map<int, const char*> kPorts = {{Qt::Key_Up, "1"},       {Qt::Key_PageUp, "1"},
                                           {Qt::Key_Left, "2"},     {Qt::Key_Down, "3"},
                                           {Qt::Key_PageDown, "3"}, {Qt::Key_Right, "4"}};

bool isEditingText() {
    QInputMethodQueryEvent query(Qt::ImEnabled);
    if (QObject* focus = QGuiApplication::focusObject()) QCoreApplication::sendEvent(focus, &query);
    return query.value(Qt::ImEnabled).toBool();
}

}  // namespace

PageTurnerKeys::PageTurnerKeys(Accessory& pageTurner) : m_pageTurner(pageTurner) {
    QCoreApplication::instance()->installEventFilter(this);
}

bool PageTurnerKeys::eventFilter(QObject*, QEvent* event) {
    const QEvent::Type type = event->type();
    if (type != QEvent::KeyPress && type != QEvent::KeyRelease && type != QEvent::ShortcutOverride)
        return false;
    const auto& key = static_cast<QKeyEvent&>(*event);
    const auto port = kPorts.find(key.key());
    if (port == kPorts.end() || !m_pageTurner.isConnected() || isEditingText()) return false;
    // X11 repeats a key as a release and a press of the same moment. Qt doesn't always see that.
    const bool isRepeat =
        key.isAutoRepeat() || (key.key() == m_releasedKey && key.timestamp() - m_releasedAtMs < 10);
    if (type == QEvent::KeyPress && !isRepeat) m_pageTurner.tap(port->second);
    if (type == QEvent::KeyRelease) {
        m_releasedKey = key.key();
        m_releasedAtMs = key.timestamp();
    }
    event->accept();
    return true;
}
