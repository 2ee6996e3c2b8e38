#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "core/notifications.h"

/// The preset that sounds, for the top bar and the stage, as "PresetNameAndIndexChanged" tells it:
/// "presetName", and "presetIndex" from 0 to 31 or -1.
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
    QString m_slot;
    QString m_name;
    Registration m_observer;
};
