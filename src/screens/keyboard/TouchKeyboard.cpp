#include "screens/keyboard/TouchKeyboard.h"

#include <linux/input-event-codes.h>

#include <QDir>
#include <QGuiApplication>
#include <QInputMethod>
#include <QLoggingCategory>
#include <QMouseEvent>
#include <QQuickItem>

#include "screens/touch/TapLaw.h"

namespace {
constexpr char kInputMethod[] = "qtvirtualkeyboard";

/// GNOME's windows are X11's even there, unless the player or a missing X server wants it
/// otherwise.
bool isOnWaylandInGnome(const QProcessEnvironment& environment) {
    return environment.contains("WAYLAND_DISPLAY") &&
           (environment.value("QT_QPA_PLATFORM").startsWith("wayland") ||
            environment.value("DISPLAY").isEmpty());
}
}  // namespace

void TouchKeyboard::chooseInputMethod() {
    if (isNeeded(QProcessEnvironment::systemEnvironment(), hasTouchScreen())) {
        qputenv("QT_IM_MODULE", kInputMethod);
    }
    // Else it would open a window of its own for every text field, also under a mouse.
    qputenv("QT_VIRTUALKEYBOARD_DESKTOP_DISABLE", "1");
    // It complains of dictionaries that it can do without.
    QLoggingCategory::setFilterRules("qt.virtualkeyboard.hunspell=false");
}

bool TouchKeyboard::isNeeded(const QProcessEnvironment& environment, bool hasTouchScreen) {
    if (!environment.value("QT_IM_MODULE").isEmpty()) return false;
    const QString desktop = environment.value("XDG_CURRENT_DESKTOP");
    const bool hasItsOwn = desktop.contains("GNOME") && !isOnWaylandInGnome(environment);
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

void TouchKeyboard::press(const QPointerEvent& event, const QEventPoint& finger) {
    const bool isFinger = event.deviceType() == QInputDevice::DeviceType::TouchScreen;
    if (isFinger || !m_wanted) m_byFinger = isFinger;  // a mouse may press its keys
    const auto* field = qobject_cast<const QQuickItem*>(qGuiApp->focusObject());
    const QPointF at = finger.position();
    const bool isOnField = field && field->contains(field->mapFromScene(at));
    if (isOnField) m_done = nullptr;
    m_left = m_wanted && !isOnField && !qGuiApp->inputMethod()->keyboardRectangle().contains(at)
                 ? field
                 : nullptr;
}

void TouchKeyboard::release(const QEventPoint& finger) {
    const bool isTap = !hasSlid(finger.globalPressPosition(), finger.globalPosition());
    if (isTap && m_left) putAway(m_left);
    if (!isTap && !m_wanted) m_done = qGuiApp->focusObject();
}

/// Returns whether a finger, or a mouse's button, has come or gone. Others may rest beside it.
bool TouchKeyboard::follow(const QPointerEvent& event) {
    bool changes = event.type() == QEvent::TouchCancel;  // names no finger, but means all
    if (changes) m_isDown = false;
    for (const QEventPoint& finger : event.points()) {
        const bool comes = finger.state() == QEventPoint::Pressed;
        if (!comes && finger.state() != QEventPoint::Released) continue;
        comes ? press(event, finger) : release(finger);
        m_isDown = comes;
        changes = true;
    }
    if (changes) emit downChanged();
    return changes;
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
    if (event->type() == QEvent::KeyPress) {
        m_byFinger = false;
    } else if (!event->isPointerEvent() || !follow(static_cast<QPointerEvent&>(*event))) {
        return false;
    }
    QMetaObject::invokeMethod(this, &TouchKeyboard::decide, Qt::QueuedConnection);
    return false;
}

void TouchKeyboard::decide() {
    // A finger may be about to scroll, and what is pressed mustn't move away below it.
    if (m_isDown) return;
    const bool wanted = m_byFinger && qGuiApp->focusObject() != m_done &&
                        QInputMethod::queryFocusObject(Qt::ImEnabled, {}).toBool();
    if (wanted == m_wanted) return;
    m_wanted = wanted;
    emit wantedChanged();
}
