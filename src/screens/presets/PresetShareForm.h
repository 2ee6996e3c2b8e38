#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QStringList>

/// What stands in the form "Save Preset" beside the name, and the saving and sharing of it.
class PresetShareForm : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool hasService MEMBER m_hasService NOTIFY opened)
    /// Such a chain isn't shared.
    Q_PROPERTY(bool hasAmpPack MEMBER m_hasAmpPack NOTIFY opened)
    Q_PROPERTY(bool hasPedalPack MEMBER m_hasPedalPack NOTIFY opened)
    Q_PROPERTY(QStringList categories READ categories CONSTANT)
    Q_PROPERTY(bool isShared MEMBER m_isShared NOTIFY changed)
    Q_PROPERTY(QString description MEMBER m_description NOTIFY changed)
    /// Among the categories; -1 when the slot's own is none of them.
    Q_PROPERTY(int category MEMBER m_category NOTIFY changed)

public:
    using QObject::QObject;

    static QStringList categories();

    /// For a slot of the bank that is shown, and the chain as it is now.
    Q_INVOKABLE void open(int slot);
    /// What the player must mend before it can be saved, or an empty text.
    Q_INVOKABLE QString fault(const QString& name) const;
    Q_INVOKABLE void save(const QString& name);

signals:
    void opened();
    void changed();

private:
    void lookForPacks();

    int m_slot = -1;
    bool m_hasService = false;
    bool m_hasAmpPack = false;
    bool m_hasPedalPack = false;
    bool m_isShared = false;
    QString m_description;
    int m_category = -1;
};
