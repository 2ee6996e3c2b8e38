#pragma once

#include "engine/graph/AudioProcessor.h"
#include "engine/graph/BufferBank.h"
#include "engine/graph/ObservableVector.h"

namespace qk::audioprocessor {

/// A node that runs other nodes, by the rule of its kind.
class AudioProcessorGroup : public AudioProcessor, public ObservableVector<AudioProcessor*> {
public:
    /// The children are resumed after the one, and suspended before the other.
    void Activate() override;
    void Deactivate() override;
    void Suspend() override;
    void Resume() override;
    int Process(const ProcessBuffers& buffers) noexcept override;
    void Dump(int indent) override;
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    void Insert(int index, AudioProcessor* child) override;
    void Replace(int index, AudioProcessor* child, bool keepOld) override;

protected:
    /// Under the lock of the list.
    virtual int ProcessChildren(const ProcessBuffers& buffers) noexcept = 0;
};

/// Each child works on what the one before it wrote, and hears the group's input in its side chain.
class SerialAudioProcessorGroup : public AudioProcessorGroup {
public:
    std::string GetName() override { return "Serial group"; }

protected:
    int ProcessChildren(const ProcessBuffers& buffers) noexcept override;

private:
    BufferBank m_between;  // takes turns with the caller's outputs
    BufferBank m_input;
};

/// All children work on the same input; what they write is added up.
class ParallelAudioProcessorGroup : public AudioProcessorGroup {
public:
    std::string GetName() override { return "Parallel group"; }

protected:
    int ProcessChildren(const ProcessBuffers& buffers) noexcept override;

private:
    BufferBank m_sum;
};

}  // namespace qk::audioprocessor
