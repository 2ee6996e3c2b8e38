#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QQmlEngine>
#include <map>
#include <utility>

#include "model/UndoManager.h"

class CFx;

/// Takes back what was turned on the panels of amps and pedals that players built. A touch is one
/// step, however far it went. There is one, for the whole window.
class Undo : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    static Undo& sharedInstance();
    static Undo* create(QQmlEngine*, QJSEngine*);

    /// For the next change of a control; null when it needn't be remembered. A drag is many
    /// changes, of which only where it began counts.
    UndoManager* managerFor(CFx& fx, int parameter);

    /// Everything up to `endStep` is one step.
    Q_INVOKABLE void beginStep();
    Q_INVOKABLE void endStep() { m_manager.endUndoGrouping(); }
    Q_INVOKABLE bool canUndo() const { return m_manager.canUndo(); }
    Q_INVOKABLE bool canRedo() const { return m_manager.canRedo(); }
    Q_INVOKABLE void undo() { m_manager.undo(); }
    Q_INVOKABLE void redo() { m_manager.redo(); }
    Q_INVOKABLE void forget() { m_manager.removeAllActions(); }

private:
    Undo() = default;

    UndoManager m_manager;
    std::map<std::pair<CFx*, int>, int> m_changes;  // of each control in this step
};
