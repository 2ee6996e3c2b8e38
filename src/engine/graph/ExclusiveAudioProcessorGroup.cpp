#include "engine/graph/ExclusiveAudioProcessorGroup.h"

#include <cstdio>

namespace qk::audioprocessor {

void ExclusiveAudioProcessorGroup::Insert(int index, AudioProcessor* child) {
    std::printf("ExclusiveAudioProcessorGroup: index: %d\n", index);
    Listen(child);
    if (child->active) SelectChild(child);
    AudioProcessorGroup::Insert(index, child);
}

void ExclusiveAudioProcessorGroup::Replace(int index, AudioProcessor* child, bool keepOld) {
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
    m_selecting = true;
    if (m_selected) m_selected->Deactivate();
    m_selected = child;
    if (child) child->Activate();
    m_selecting = false;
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
        m_selected = child;
        for (std::size_t i = items().size(); i-- > 0;) {
            if (items()[i] != child) items()[i]->Deactivate();
        }
    } else if (autoChooseAnotherWhenActiveOneBecomeInactive && child == m_selected) {
        for (std::size_t i = items().size(); i-- > 0;) {
            if (items()[i] != child) return SelectChild(items()[i]);
        }
    }
}

}  // namespace qk::audioprocessor
