#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QQmlEngine>

#include "model/UndoManager.h"

/// Takes back what was turned on the panels of amps and pedals that players built. A touch is one
/// step, however far it went. There is one, for the whole window.
class Undo : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    static Undo& sharedInstance();
    static Undo* create(QQmlEngine*, QJSEngine*);

    UndoManager& manager() { return m_manager; }

    /// Everything up to `endStep` is one step.
    Q_INVOKABLE void beginStep() { m_manager.beginUndoGrouping(); }
    Q_INVOKABLE void endStep() { m_manager.endUndoGrouping(); }
    Q_INVOKABLE bool canUndo() const { return m_manager.canUndo(); }
    Q_INVOKABLE bool canRedo() const { return m_manager.canRedo(); }
    Q_INVOKABLE void undo() { m_manager.undo(); }
    Q_INVOKABLE void redo() { m_manager.redo(); }
    Q_INVOKABLE void forget() { m_manager.removeAllActions(); }

private:
    Undo() = default;

    UndoManager m_manager;
};
