#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QQuickItem>

/// Whether the player steers with the keyboard at the moment. What takes the focus by itself shows
/// its frame only then.
class InputUse : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// From a key press until the next touch or click.
    Q_PROPERTY(bool byKeys MEMBER m_byKeys NOTIFY changed)

public:
    explicit InputUse(QObject* parent = nullptr);

    /// The menu key and Shift+Return do what holding does.
    Q_INVOKABLE bool isHold(int key, int modifiers) const;
    /// Gives the focus and shows its frame, which the toolkit leaves out if the item has it
    /// already.
    Q_INVOKABLE void steer(QQuickItem* item) const;

signals:
    void changed();

private:
    bool eventFilter(QObject* watched, QEvent* event) override;

    bool m_byKeys = false;
};
