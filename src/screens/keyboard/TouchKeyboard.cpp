#include "screens/keyboard/TouchKeyboard.h"

#include <linux/input-event-codes.h>

#include <QDir>
#include <QGuiApplication>
#include <QInputMethod>
#include <QMouseEvent>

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
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, &TouchKeyboard::decide,
            Qt::QueuedConnection);
}

/// Only what comes from a device counts: the keys on the screen send events too.
bool TouchKeyboard::eventFilter(QObject* watched, QEvent* event) {
    if (!event->spontaneous() || !watched->isWindowType()) return false;
    switch (event->type()) {
        case QEvent::TouchEnd:
        case QEvent::TouchBegin: m_byFinger = true; break;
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
    const bool wanted = m_byFinger && QInputMethod::queryFocusObject(Qt::ImEnabled, {}).toBool();
    if (wanted == m_wanted) return;
    m_wanted = wanted;
    emit wantedChanged();
}
