/*
 * Registered inverses gather in one open group, which becomes a step on a stack when it closes.
 * Running a step makes its actions register inverses of their own, and these become a step on the
 * opposite stack.
 */
#include "model/UndoManager.h"

#include <utility>

void UndoManager::registerUndo(std::function<void()> inverse) {
    m_group.push_back(std::move(inverse));
    // During an undo or a redo, run() files the group itself, and the redo steps still waiting
    // must survive.
    if (m_running) return;
    m_redo.clear();
    if (m_openGroups == 0) closeGroup(m_undo);
}

void UndoManager::endUndoGrouping() {
    if (m_openGroups > 0 && --m_openGroups == 0 && !m_running) closeGroup(m_undo);
}

void UndoManager::undo() {
    if (m_running) return;
    m_openGroups = 0;
    closeGroup(m_undo);
    run(m_undo, m_redo);
}

void UndoManager::redo() {
    if (m_running || m_openGroups > 0) return;
    run(m_redo, m_undo);
}

void UndoManager::removeAllActions() {
    m_undo.clear();
    m_redo.clear();
    m_group.clear();
    m_openGroups = 0;
}

/// A group in which nothing changed is no step.
void UndoManager::closeGroup(std::vector<Step>& into) {
    if (!m_group.empty()) into.push_back(std::exchange(m_group, {}));
}

void UndoManager::run(std::vector<Step>& from, std::vector<Step>& inverses) {
    if (from.empty()) return;
    const Step step = std::move(from.back());
    from.pop_back();
    m_running = true;
    // Last change first, since an inverse expects the state that its own change left behind.
    for (auto action = step.rbegin(); action != step.rend(); ++action) (*action)();
    m_running = false;
    closeGroup(inverses);
}
