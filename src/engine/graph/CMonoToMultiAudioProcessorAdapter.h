#pragma once

#include "engine/graph/AudioProcessor.h"

/// Runs one processor on one channel and copies what it wrote to the others. Switching either of
/// the two switches both.
class CMonoToMultiAudioProcessorAdapter : public qk::audioprocessor::AudioProcessor {
public:
    ~CMonoToMultiAudioProcessorAdapter() override;

    /// Once, before the adapter is used; `inner` outlives it.
    void setInnerAudioProcessor(qk::audioprocessor::AudioProcessor* inner);

    void Activate() override { Switch(true); }
    void Deactivate() override { Switch(false); }
    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "Mono to Multi"; }
    void Dump(int indent) override;
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    std::atomic<bool> invertOutput = false;  // turns every second channel over

private:
    void Switch(bool on);

    qk::audioprocessor::AudioProcessor* m_inner = nullptr;
    bool m_syncing = false;
};
