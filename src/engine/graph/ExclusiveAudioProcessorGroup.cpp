/*
 * Keeps one child on by listening to the status of each child and switching the others in
 * response. SelectChild makes a switch from here, and OnChildActiveStatusChanged follows one made
 * on the child itself; both keep m_selected up to date. Insert, Replace and Remove add and drop
 * the listeners along with the children.
 */
#include "engine/graph/ExclusiveAudioProcessorGroup.h"

#include <algorithm>

#include "core/standardOutput.h"

namespace qk::audioprocessor {

void ExclusiveAudioProcessorGroup::Insert(int index, AudioProcessor* child) {
    printOut("ExclusiveAudioProcessorGroup: index: %d\n", index);
    Listen(child);
    // A newcomer that is already on takes over: the child selected so far goes off before the
    // newcomer enters the list.
    if (child->active) SelectChild(child);
    AudioProcessorGroup::Insert(index, child);
}

void ExclusiveAudioProcessorGroup::Replace(int index, AudioProcessor* child, bool keepOld) {
    // Has to come before the base class call, which may delete the old child.
    Forget(items()[static_cast<std::size_t>(index)]);
    Listen(child);
    AudioProcessorGroup::Replace(index, child, keepOld);
    if (child->active) OnChildActiveStatusChanged(child);
}

void ExclusiveAudioProcessorGroup::Remove(int index) {
    Forget(items()[static_cast<std::size_t>(index)]);
    AudioProcessorGroup::Remove(index);
}

void ExclusiveAudioProcessorGroup::SelectChild(AudioProcessor* child) {
    if (child == m_selected) return;
    // While this is set, the status callbacks return at once. Otherwise switching off the old
    // child, still in m_selected here, could make the group choose another one by itself.
    m_selecting = true;
    if (m_selected) m_selected->Deactivate();
    m_selected = child;
    if (child) child->Activate();
    m_selecting = false;
}

/// A block may fall between one child going off and the next coming on. It is silent: the input
/// would come through with a click.
int ExclusiveAudioProcessorGroup::ProcessChildren(const ProcessBuffers& buffers) noexcept {
    const AudioProcessor* before = ActiveChild();
    if (ParallelAudioProcessorGroup::ProcessChildren(buffers)) return 1;
    // The active flags can change during the block, so they are looked at before and after it.
    const bool isChanging = !before || before != ActiveChild();
    if (!isChanging || items().size() < 2 || !autoChooseAnotherWhenActiveOneBecomeInactive)
        return 0;
    for (int32_t c = 0; c < buffers.channels; ++c) {
        std::fill_n(buffers.outputs[c].resize(buffers.frames()), buffers.frames(), 0.0f);
    }
    return 1;
}

const AudioProcessor* ExclusiveAudioProcessorGroup::ActiveChild() const noexcept {
    const auto found = std::ranges::find_if(items(), [](auto* one) { return one->active.load(); });
    return found == items().end() ? nullptr : *found;
}

void ExclusiveAudioProcessorGroup::Listen(AudioProcessor* child) {
    child->AddActiveStatusListener([this, child] { OnChildActiveStatusChanged(child); }, this);
}

void ExclusiveAudioProcessorGroup::Forget(AudioProcessor* child) {
    child->RemoveActiveStatusListeners(this);
    if (m_selected == child) m_selected = nullptr;
}

void ExclusiveAudioProcessorGroup::OnChildActiveStatusChanged(AudioProcessor* child) {
    if (m_selecting || (child->active && child == m_selected)) return;
    if (child->active) {
        // Set before the loop, so that none of the others counts as the selected child when it
        // goes off and calls back here.
        m_selected = child;
        for (std::size_t i = items().size(); i-- > 0;) {
            if (items()[i] != child) items()[i]->Deactivate();
        }
    } else if (autoChooseAnotherWhenActiveOneBecomeInactive && child == m_selected) {
        // Searches from the back: of three children, the third replaces the first, and the second
        // replaces the third. A single child has no replacement and stays off.
        for (std::size_t i = items().size(); i-- > 0;) {
            if (items()[i] != child) return SelectChild(items()[i]);
        }
    }
}

}  // namespace qk::audioprocessor
