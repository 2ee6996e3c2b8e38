/*
 * Passes on to a group's children what reaches the group: formats, suspending and resuming, and
 * blocks of sound, which run under the list's lock. The serial kind chains its children through
 * two alternating sets of buffers, the parallel kind adds up their outputs. Both answer 0 when no
 * child wrote.
 */
#include "engine/graph/AudioProcessorGroup.h"

#include <algorithm>

#include "core/standardOutput.h"

namespace qk::audioprocessor {

void AudioProcessorGroup::Activate() {
    AudioProcessor::Activate();
    Resume();
}

void AudioProcessorGroup::Deactivate() {
    // Has to come first: once `active` is false, Suspend returns without reaching the children.
    Suspend();
    AudioProcessor::Deactivate();
}

void AudioProcessorGroup::Suspend() {
    if (!active) return;
    for (AudioProcessor* child : items()) child->Suspend();
}

void AudioProcessorGroup::Resume() {
    if (!active) return;
    for (AudioProcessor* child : items()) child->Resume();
}

int AudioProcessorGroup::Process(const ProcessBuffers& buffers) noexcept {
    if (!active) return 0;
    const ScopeLock held(m_lock);
    return ProcessChildren(buffers);
}

void AudioProcessorGroup::Dump(int indent) {
    AudioProcessor::Dump(indent);
    for (AudioProcessor* child : items()) child->Dump(indent + 1);
}

void AudioProcessorGroup::SetFormat(const SystemParam& newFormat, uint32_t mask) {
    for (std::size_t i = items().size(); i-- > 0;) items()[i]->PushFormat(newFormat, mask);
}

void AudioProcessorGroup::Insert(int index, AudioProcessor* child) {
    printOut("ADD %s\n", child->GetName().c_str());
    // Zero channels means that no format has arrived yet; SetFormat passes it on when it does.
    // Otherwise the child has its format before it joins the list.
    if (format.channels != 0) child->PushFormat(format, kAllChanged);
    ObservableVector::Insert(index, child);
    Dump(4);
    printOut("\n%s ADDED\n", child->GetName().c_str());
}

void AudioProcessorGroup::Replace(int index, AudioProcessor* child, bool keepOld) {
    if (format.channels != 0) child->PushFormat(format, kAllChanged);
    ObservableVector::Replace(index, child, keepOld);
}

int SerialAudioProcessorGroup::ProcessChildren(const ProcessBuffers& buffers) noexcept {
    for (int32_t c = 0; c < buffers.channels; ++c) copyBuffer(buffers.inputs[c], m_input[c]);
    ProcessBuffers step = buffers;
    step.sideChainInputs = m_input.data();
    AutoBuffer* next = m_between.data();
    for (AudioProcessor* child : items()) {
        // A child that answers 0 is passed over: the next one gets the same input and the same
        // place to write.
        if (!child->Process(step)) continue;
        step.inputs = step.outputs;
        // The set just written is now the input, so the other one is free to write to. After one
        // or three writing children the result lies in the caller's outputs; after two it lies in
        // `m_between` and is copied below.
        std::swap(step.outputs, next);
    }
    if (step.inputs == buffers.inputs) return 0;
    for (int32_t c = 0; c < buffers.channels && step.inputs != buffers.outputs; ++c) {
        copyBuffer(step.inputs[c], buffers.outputs[c]);
    }
    return 1;
}

int ParallelAudioProcessorGroup::ProcessChildren(const ProcessBuffers& buffers) noexcept {
    const int32_t frames = buffers.frames();
    for (int32_t c = 0; c < buffers.channels; ++c) {
        std::ranges::fill(std::span(m_sum[c].resize(frames), frames), 0.0f);
    }
    bool written = false;
    for (std::size_t i = items().size(); i-- > 0;) {
        if (!items()[i]->Process(buffers)) continue;
        written = true;
        // The children write over the same outputs, so what one left there is added up before the
        // next one runs.
        for (int32_t c = 0; c < buffers.channels; ++c) {
            const AutoBuffer& from = buffers.outputs[c];
            if (from.size != frames) continue;
            std::ranges::transform(m_sum[c].span(), from.span(), m_sum[c].span().begin(),
                                   std::plus{});
        }
    }
    for (int32_t c = 0; c < buffers.channels && written; ++c) {
        copyBuffer(m_sum[c], buffers.outputs[c]);
    }
    return written;
}

}  // namespace qk::audioprocessor
