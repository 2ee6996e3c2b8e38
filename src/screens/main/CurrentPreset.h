#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "core/events/notifications.h"

/// The preset that sounds, for the top bar and the stage. The chain tells the name of what it has
/// loaded ("PresetNameChanged": "presetName"), the presets also its slot
/// ("PresetNameAndIndexChanged": "presetName", and "presetIndex" from 0 to 31 or -1).
class CurrentPreset : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString slot MEMBER m_slot NOTIFY changed)  // "2B", or "" when it has none
    Q_PROPERTY(QString name MEMBER m_name NOTIFY changed)

public:
    explicit CurrentPreset(QObject* parent = nullptr);

signals:
    void changed();

private:
    void show(const QString& name, int index);

    QString m_slot;
    QString m_name;
    std::vector<Registration> m_observers;
};
