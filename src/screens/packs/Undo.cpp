#include "screens/packs/Undo.h"

Undo& Undo::sharedInstance() {
    static Undo undo;
    return undo;
}

Undo* Undo::create(QQmlEngine*, QJSEngine*) {
    QJSEngine::setObjectOwnership(&sharedInstance(), QJSEngine::CppOwnership);
    return &sharedInstance();
}

void Undo::beginStep() {
    if (m_manager.groupingLevel() == 0) m_changes.clear();
    m_manager.beginUndoGrouping();
}

UndoManager* Undo::managerFor(CFx& fx, int parameter) {
    // The first change may find one of several stages where it goes anyway; the second moves all.
    constexpr int kRemembered = 2;
    const bool isInStep = m_manager.groupingLevel() > 0;
    return isInStep && ++m_changes[{&fx, parameter}] > kRemembered ? nullptr : &m_manager;
}
