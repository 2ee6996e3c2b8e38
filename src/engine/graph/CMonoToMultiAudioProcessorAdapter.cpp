/*
 * Lets the inner processor work on one channel and spreads its result over the other outputs. The
 * on/off state travels both ways: Switch passes it inward, the listener from
 * setInnerAudioProcessor brings it outward, and m_syncing keeps the two from calling each other in
 * a loop.
 */
#include "engine/graph/CMonoToMultiAudioProcessorAdapter.h"

#include "engine/graph/BufferBank.h"

CMonoToMultiAudioProcessorAdapter::~CMonoToMultiAudioProcessorAdapter() {
    if (m_inner) m_inner->RemoveActiveStatusListeners(this);
}

void CMonoToMultiAudioProcessorAdapter::setInnerAudioProcessor(
    qk::audioprocessor::AudioProcessor* inner) {
    m_inner = inner;
    inner->AddActiveStatusListener(
        [this] {
            if (!m_syncing) Switch(m_inner->active);
        },
        this);
}

void CMonoToMultiAudioProcessorAdapter::Switch(bool on) {
    m_syncing = true;
    active = on;
    NotifyActiveStatusChanged();
    if (m_inner) on ? m_inner->Activate() : m_inner->Deactivate();
    m_syncing = false;
}

int CMonoToMultiAudioProcessorAdapter::Process(const ProcessBuffers& buffers) noexcept {
    if (!m_inner) return 0;
    ProcessBuffers mono = buffers;
    mono.channels = 1;
    mono.sideChainInputs = nullptr;
    // When the inner processor returns 0, so does the adapter, and the other outputs stay
    // untouched.
    if (!m_inner->Process(mono)) return 0;
    for (int32_t c = 1; c < buffers.channels; ++c) {
        copyBuffer(buffers.outputs[0], buffers.outputs[c]);
        // With four channels, 1 and 3 are inverted, while 0 and 2 keep their sign.
        if (!invertOutput || c % 2 == 0) continue;
        for (float& sample : buffers.outputs[c].span()) sample = -sample;
    }
    return 1;
}

void CMonoToMultiAudioProcessorAdapter::Dump(int indent) {
    AudioProcessor::Dump(indent);
    if (m_inner) m_inner->Dump(indent + 1);
}

void CMonoToMultiAudioProcessorAdapter::SetFormat(const SystemParam& newFormat, uint32_t mask) {
    if (!m_inner) return;
    SystemParam mono = newFormat;
    mono.channels = 1;
    m_inner->PushFormat(mono, mask);
}
