#include "screens/touch/InputUse.h"

#include <QCoreApplication>
#include <QKeyEvent>

namespace {
bool isReturn(int key) { return key == Qt::Key_Return || key == Qt::Key_Enter; }

/// Return presses a button as Space does. A key that is held presses it once, and one that was
/// pressed elsewhere, such as in a menu that it closed, doesn't press it when it is let go. Entries
/// that Tab doesn't reach leave their keys to their list.
bool steerButton(QObject& button, const QKeyEvent& event) {
    if (!(button.property("focusPolicy").toInt() & Qt::TabFocus)) return false;
    if (event.modifiers() & Qt::ShiftModifier) return false;
    if (event.key() != Qt::Key_Space && !isReturn(event.key())) return false;
    const bool isRelease = event.type() == QEvent::KeyRelease;
    if (event.isAutoRepeat() || (isRelease && !button.property("pressed").toBool())) return true;
    QKeyEvent space(event.type(), Qt::Key_Space, event.modifiers());
    return isReturn(event.key()) && button.event(&space);
}
}  // namespace

InputUse::InputUse(QObject* parent) : QObject(parent) { qApp->installEventFilter(this); }

bool InputUse::isHold(int key, int modifiers) const {
    return key == Qt::Key_Menu || (isReturn(key) && (modifiers & Qt::ShiftModifier));
}

void InputUse::steer(QQuickItem* item) const {
    item->setFocus(false);
    item->forceActiveFocus(Qt::TabFocusReason);
}

bool InputUse::eventFilter(QObject* watched, QEvent* event) {
    const QEvent::Type type = event->type();
    // Pedals that send keys take them from the window, so that no item gets them.
    const bool isKey = type == QEvent::KeyPress && !watched->isWindowType();
    const bool isPointer = type == QEvent::MouseButtonPress || type == QEvent::TouchBegin;
    if (m_byKeys ? isPointer : isKey) {
        m_byKeys = !m_byKeys;
        emit changed();
    }
    return (type == QEvent::KeyPress || type == QEvent::KeyRelease) &&
           watched->inherits("QQuickAbstractButton") &&
           steerButton(*watched, static_cast<QKeyEvent&>(*event));
}
