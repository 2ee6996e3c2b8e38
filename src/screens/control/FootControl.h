#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QVariant>
#include <map>

#include "core/events/Observers.h"

/// What is connected, what can be assigned, and the MIDI assignments.
class FootControl : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// The kind of accessory that the top bar offers, or "".
    Q_PROPERTY(QString offered READ offered NOTIFY offeredChanged)
    /// {cc, title} of each, by controller number.
    Q_PROPERTY(QVariantList assignments READ assignments NOTIFY assignmentsChanged)

public:
    explicit FootControl(QObject* parent = nullptr);

    QString offered() const;
    QVariantList assignments() const;

    /// Tells by `controlHeard` what the player moves from now on. Until it is called with false,
    /// MIDI does nothing else.
    Q_INVOKABLE void learn(bool begins);
    /// See eventsOfTypes.
    Q_INVOKABLE QVariant events(const QStringList& types, bool withStageButtons) const;
    Q_INVOKABLE void addAssignment(const QString& descriptor, int cc);
    Q_INVOKABLE void moveAssignment(int row, int cc);
    Q_INVOKABLE void removeAssignment(int row);

signals:
    void offeredChanged();
    void assignmentsChanged();
    void unitConnected();
    /// The player has moved it.
    void controlHeard(int cc);
    /// Of a kind of accessory, or of "Midi".
    void screenWanted(const QString& kind);

private:
    struct Heard {
        int value;
        int rest;  // the value as learning began
        bool isConstant = true;
    };
    bool hasMoved(int cc, int value);

    std::map<int, Heard> m_heard;  // by controller number
    std::vector<Registration> m_observers;
};
