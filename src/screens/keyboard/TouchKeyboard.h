#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QProcessEnvironment>
#include <filesystem>

class QEventPoint;
class QPointerEvent;

/// Tells when the keyboard on the screen is wanted: a tap by finger, not a mouse or a key, opened a
/// text field, and Qt Virtual Keyboard is the input method. Return and a tap beside the field put
/// it away until the field is touched again.
class TouchKeyboard : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool wanted MEMBER m_wanted NOTIFY wantedChanged)
    /// A finger or a mouse's button.
    Q_PROPERTY(bool down MEMBER m_isDown NOTIFY downChanged)

public:
    explicit TouchKeyboard(QObject* parent = nullptr);

    /// Makes Qt Virtual Keyboard the input method where it is needed. Qt reads that once, so this
    /// is called before the application object is made. Its keys are loaded when they are wanted.
    static void chooseInputMethod();
    /// It takes the place of the desktop's input method, and with it of its dead keys. So it is
    /// needed only on a touch screen, or on a box without a desktop, and never where the desktop
    /// has a keyboard or the player an input method of their own. On Wayland it always comes: KDE
    /// has no other until one is set up, GNOME's doesn't hear Qt, and any would cover the form.
    static bool isNeeded(const QProcessEnvironment& environment, bool hasTouchScreen);
    static bool hasTouchScreen(const std::filesystem::path& inputs = "/sys/class/input");

signals:
    void wantedChanged();
    void downChanged();

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void press(const QPointerEvent& event, const QEventPoint& finger);
    void release(const QEventPoint& finger);
    bool follow(const QPointerEvent& event);
    void putAway(const QObject* field);
    void decide();

    const QObject* m_left = nullptr;  // the field beside which a finger is down
    const QObject* m_done = nullptr;  // the field for which it was put away
    bool m_byFinger = false;
    bool m_isDown = false;
    bool m_wanted = false;
};
