#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QVariant>

#include "core/events/notifications.h"

/// One of the player's settings, which a screen reads, follows and changes.
class AppSetting : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString key MEMBER m_key NOTIFY changed REQUIRED)
    /// Holds until there is a value. Only for a setting without a row in a pane of the settings.
    Q_PROPERTY(QVariant initial MEMBER m_initial NOTIFY changed)
    Q_PROPERTY(QVariant value READ value WRITE setValue NOTIFY changed)

public:
    explicit AppSetting(QObject* parent = nullptr);

    QVariant value() const;
    void setValue(const QVariant& value);

signals:
    void changed();

private:
    QString m_key;
    QVariant m_initial;
    Registration m_observer;
};
