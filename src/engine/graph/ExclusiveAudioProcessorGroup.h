#pragma once

#include "engine/graph/AudioProcessorGroup.h"

namespace qk::audioprocessor {

/// Only one child is on at a time: switching one on switches the others off.
class ExclusiveAudioProcessorGroup : public ParallelAudioProcessorGroup {
public:
    std::string GetName() override { return "Exclusive group"; }

    void Insert(int index, AudioProcessor* child) override;
    void Replace(int index, AudioProcessor* child, bool keepOld) override;
    void Remove(int index) override;

    void SelectChild(AudioProcessor* child);
    AudioProcessor* selected() const noexcept { return m_selected; }

    /// Never silent: when the player switches the active child off, another takes its place.
    bool autoChooseAnotherWhenActiveOneBecomeInactive = false;

protected:
    int ProcessChildren(const ProcessBuffers& buffers) noexcept override;

private:
    const AudioProcessor* ActiveChild() const noexcept;
    void Listen(AudioProcessor* child);
    void Forget(AudioProcessor* child);
    void OnChildActiveStatusChanged(AudioProcessor* child);

    AudioProcessor* m_selected = nullptr;
    bool m_selecting = false;
};

}  // namespace qk::audioprocessor
