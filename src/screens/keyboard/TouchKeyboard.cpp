#include "screens/keyboard/TouchKeyboard.h"

#include <linux/input-event-codes.h>

#include <QDir>
#include <QGuiApplication>
#include <QInputMethod>
#include <QMouseEvent>
#include <QQuickItem>

#include "screens/touch/TapLaw.h"

namespace {
constexpr char kInputMethod[] = "qtvirtualkeyboard";
}

void TouchKeyboard::chooseInputMethod() {
    if (isNeeded(QProcessEnvironment::systemEnvironment(), hasTouchScreen())) {
        qputenv("QT_IM_MODULE", kInputMethod);
    }
    // Else it would open a window of its own for every text field, also under a mouse.
    qputenv("QT_VIRTUALKEYBOARD_DESKTOP_DISABLE", "1");
}

bool TouchKeyboard::isNeeded(const QProcessEnvironment& environment, bool hasTouchScreen) {
    if (!environment.value("QT_IM_MODULE").isEmpty()) return false;
    const QString desktop = environment.value("XDG_CURRENT_DESKTOP");
    const bool hasItsOwn = desktop.contains("GNOME") ||
                           (desktop.contains("KDE") && environment.contains("WAYLAND_DISPLAY"));
    return !hasItsOwn && (hasTouchScreen || desktop.isEmpty());
}

bool TouchKeyboard::hasTouchScreen(const std::filesystem::path& inputs) {
    const QDir folder(inputs);
    return std::ranges::any_of(folder.entryList({"input*"}), [&](const QString& device) {
        QFile properties(folder.filePath(device + "/properties"));
        return properties.open(QIODevice::ReadOnly) &&
               (properties.readAll().trimmed().toULong(nullptr, 16) & (1U << INPUT_PROP_DIRECT));
    });
}

TouchKeyboard::TouchKeyboard(QObject* parent) : QObject(parent) {
    if (qgetenv("QT_IM_MODULE") != kInputMethod) return;
    qApp->installEventFilter(this);
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, [this] { m_done = nullptr; });
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, &TouchKeyboard::decide,
            Qt::QueuedConnection);
}

void TouchKeyboard::followTouch(const QPointerEvent& event) {
    const auto* field = qobject_cast<const QQuickItem*>(qGuiApp->focusObject());
    if (!field || event.points().isEmpty()) return;  // a cancelled touch has none
    const QEventPoint& finger = event.points().first();
    if (event.isBeginEvent()) {
        const QPointF at = finger.position();
        const bool isOnField = field->contains(field->mapFromScene(at));
        if (isOnField) m_done = nullptr;
        m_left = m_wanted && !isOnField && !qGuiApp->inputMethod()->keyboardRectangle().contains(at)
                     ? field
                     : nullptr;
    } else if (event.isEndEvent()) {
        const bool isTap = !hasSlid(finger.globalPressPosition(), finger.globalPosition());
        if (isTap && m_left) putAway(m_left);
        if (!isTap && !m_wanted) m_done = field;
    }
}

/// Unless what the player does now leads to another field.
void TouchKeyboard::putAway(const QObject* field) {
    QMetaObject::invokeMethod(
        this,
        [this, field] {
            if (qGuiApp->focusObject() == field) m_done = field;
            decide();
        },
        Qt::QueuedConnection);
}

/// The keys on the screen send events too, but not to the window.
bool TouchKeyboard::eventFilter(QObject* watched, QEvent* event) {
    if (m_wanted && watched == qGuiApp->focusObject() && event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent*>(event)->key();
        if (key == Qt::Key_Return || key == Qt::Key_Enter) putAway(watched);
    }
    if (!event->spontaneous() || !watched->isWindowType()) return false;
    if (event->isPointerEvent()) followTouch(static_cast<QPointerEvent&>(*event));
    switch (event->type()) {
        case QEvent::TouchBegin:
        case QEvent::TouchEnd:
        case QEvent::TouchCancel:
            m_byFinger = true;
            m_isDown = event->type() == QEvent::TouchBegin;
            break;
        case QEvent::KeyPress: m_byFinger = false; break;
        case QEvent::MouseButtonPress:
            if (m_wanted) return false;  // a mouse may press its keys
            m_byFinger = static_cast<QMouseEvent*>(event)->deviceType() ==
                         QInputDevice::DeviceType::TouchScreen;
            break;
        default: return false;
    }
    QMetaObject::invokeMethod(this, &TouchKeyboard::decide, Qt::QueuedConnection);
    return false;
}

void TouchKeyboard::decide() {
    if (m_isDown && !m_wanted) return;  // it may be about to scroll
    const bool wanted = m_byFinger && qGuiApp->focusObject() != m_done &&
                        QInputMethod::queryFocusObject(Qt::ImEnabled, {}).toBool();
    if (wanted == m_wanted) return;
    m_wanted = wanted;
    emit wantedChanged();
}
