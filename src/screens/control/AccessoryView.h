#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QVariant>

#include "core/events/Observers.h"

class Accessory;

/// One accessory as its screen shows and works it.
class AccessoryView : public QObject {
    Q_OBJECT
    QML_ELEMENT
    /// "LiveView", "AirTurn", "Stompbox" or "AmpDock". Set once.
    Q_PROPERTY(QString kind READ kind WRITE setKind NOTIFY kindChanged REQUIRED)
    Q_PROPERTY(int count READ count NOTIFY kindChanged)
    Q_PROPERTY(int sceneCount MEMBER m_sceneCount NOTIFY kindChanged)
    Q_PROPERTY(int scene READ scene WRITE setScene NOTIFY changed)
    /// {label, isContinuous, descriptor, title, isAction, isLit, isDown, level} of each.
    Q_PROPERTY(QVariantList controls MEMBER m_controls NOTIFY changed)

public:
    using QObject::QObject;

    QString kind() const;
    void setKind(const QString& kind);
    int count() const { return static_cast<int>(m_controls.size()); }
    int scene() const;
    void setScene(int index);

    Q_INVOKABLE void setDown(int control, bool isDown);
    Q_INVOKABLE void move(int control, qreal level);
    Q_INVOKABLE void assign(int control, const QString& descriptor);

signals:
    void kindChanged();
    void changed();
    void pressed(int control);

private:
    const std::string& nameOf(int control) const;
    void refresh();

    Accessory* m_accessory = nullptr;
    int m_sceneCount = 1;
    QVariantList m_controls;
    std::vector<Registration> m_observers;
};
