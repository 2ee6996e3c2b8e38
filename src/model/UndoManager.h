#pragma once

#include <functional>
#include <vector>

/// Takes back what the player did, step by step, and does it again. Whoever changes something
/// registers how to change it back, in the same way: so an undo registers its redo. All that is
/// registered within a group is one step; a touch on a knob, for instance. Main thread.
class UndoManager {
public:
    void registerUndo(std::function<void()> inverse);

    void beginUndoGrouping() { ++m_openGroups; }
    /// Does nothing when no group is open.
    void endUndoGrouping();
    int groupingLevel() const { return m_openGroups; }

    bool canUndo() const { return !m_undo.empty() || !m_group.empty(); }
    bool canRedo() const { return !m_redo.empty(); }
    /// Closes the groups that are open, and takes them back first.
    void undo();
    void redo();
    void removeAllActions();

private:
    using Step = std::vector<std::function<void()>>;

    void closeGroup(std::vector<Step>& into);
    void run(std::vector<Step>& from, std::vector<Step>& inverses);

    std::vector<Step> m_undo;
    std::vector<Step> m_redo;
    Step m_group;  // the step in the making
    int m_openGroups = 0;
    bool m_running = false;  // an undo or a redo
};
