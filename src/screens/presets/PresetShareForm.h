#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QStringList>
#include <optional>

#include "app/presets/PresetPlaces.h"
#include "app/presets/SoundOrigins.h"

/// What stands in the form "Save Preset" beside the name, and the saving and sharing of it.
class PresetShareForm : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool hasService MEMBER m_hasService NOTIFY opened)
    /// Such a chain isn't shared.
    Q_PROPERTY(bool hasAmpPack MEMBER m_hasAmpPack NOTIFY opened)
    Q_PROPERTY(bool hasPedalPack MEMBER m_hasPedalPack NOTIFY opened)
    /// Another preset was loaded since the form opened, by a foot switch or MIDI. What was to be
    /// saved is kept, and saved.
    Q_PROPERTY(bool isReplaced READ isReplaced NOTIFY opened)
    Q_PROPERTY(QStringList categories READ categories CONSTANT)
    Q_PROPERTY(bool isShared MEMBER m_isShared NOTIFY changed)
    Q_PROPERTY(QString description MEMBER m_description NOTIFY changed)
    /// Among the categories; -1 when the slot's own is none of them.
    Q_PROPERTY(int category MEMBER m_category NOTIFY changed)

public:
    using QObject::QObject;

    static QStringList categories();
    bool isReplaced() const { return m_replaced.has_value(); }

    /// For the chain as it is now.
    Q_INVOKABLE void open(const PresetSlot& slot);
    /// Whether what would be saved came from the preset that stands there.
    Q_INVOKABLE bool isFrom(const PresetSlot& slot) const { return m_origin->slot == slot; }
    /// What the player must mend before it can be saved, or an empty text.
    Q_INVOKABLE QString fault(const QString& name) const;
    Q_INVOKABLE void save(const QString& name);

signals:
    void opened();
    void changed();

private:
    void keepReplaced();
    void lookForPacks();

    std::optional<XmlDocument> m_replaced;
    SoundOrigins::Origin m_origin;
    PresetSlot m_slot;
    PresetLabels m_labels;
    bool m_hasService = false;
    bool m_hasAmpPack = false;
    bool m_hasPedalPack = false;
    bool m_isShared = false;
    QString m_description;
    int m_category = -1;
};
