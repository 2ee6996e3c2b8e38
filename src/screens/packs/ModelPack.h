#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "app/chain/SoundFlowController.h"
#include "packs/documents/OlvexBaseModel.h"

/// The pack of the selected effect, if that is an amp or a pedal that a player built. What is done
/// with it answers what went wrong, in a sentence, or nothing.
class ModelPack : public QObject {
    Q_OBJECT
    QML_ELEMENT
    /// Why the pack on the disk can't be played, so that the effect lets the sound pass; mostly
    /// empty.
    Q_PROPERTY(QString trouble READ trouble NOTIFY changed)
    /// It came with the program.
    Q_PROPERTY(bool isShipped READ isShipped NOTIFY changed)
    Q_PROPERTY(QString name READ name NOTIFY changed)
    /// The lettering that the player chose for the name; empty if he didn't, or it isn't installed.
    Q_PROPERTY(QString font READ font NOTIFY changed)

public:
    explicit ModelPack(QObject* parent = nullptr);

    QString trouble() const;
    bool isShipped() const;
    QString name() const;
    QString font() const;

    Q_INVOKABLE QString save();
    /// As a new pack, which takes the place of this one in the chain.
    Q_INVOKABLE QString saveAs(const QString& name);
    Q_INVOKABLE QString rename(const QString& name);

signals:
    void changed();

private:
    OlvexBaseModel* model() const;

    SoundFlowController& m_flow = soundFlowController();
};
