#include "screens/touch/InputUse.h"

#include <QCoreApplication>

InputUse::InputUse(QObject* parent) : QObject(parent) { qApp->installEventFilter(this); }

bool InputUse::isHold(int key, int modifiers) const {
    const bool isReturn = key == Qt::Key_Return || key == Qt::Key_Enter;
    return key == Qt::Key_Menu || (isReturn && (modifiers & Qt::ShiftModifier));
}

bool InputUse::eventFilter(QObject*, QEvent* event) {
    const QEvent::Type type = event->type();
    if (type == (m_byKeys ? QEvent::MouseButtonPress : QEvent::KeyPress) ||
        (m_byKeys && type == QEvent::TouchBegin)) {
        m_byKeys = !m_byKeys;
        emit changed();
    }
    return false;
}
