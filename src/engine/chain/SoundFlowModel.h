#pragma once

#include "engine/chain/FxDescriptorManager.h"
#include "engine/chain/SigPath.h"

/// The player's chain as a node of the tree. It hears the first channel, and it always writes: its
/// input when the chain is empty, silence while it is faded out.
///
/// Whatever changes what stands in the chain goes between FadeOutAndWait and FadeIn. Effects are
/// built before, so that the silence is short.
class SoundFlowModel : public SigPath, public qk::audioprocessor::AudioProcessor {
public:
    SoundFlowModel();
    ~SoundFlowModel() override;

    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "SoundFlowModel"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    /// While the tuner has the guitar: the chain fades out, forgets its echoes, and stays silent
    /// whatever is edited meanwhile.
    void Suspend() override;
    void Resume() override;

    /// The next 5 ms fade out, and silence follows.
    void FadeOut() noexcept;
    bool IsFadedOut() const noexcept { return m_fadeState == kFadedOut; }
    /// Returns when the chain is silent and the audio thread stays out of it: after a few
    /// milliseconds, or at once when no sound is running.
    void FadeOutAndWait();
    /// First lets what is new or changed find its level, unheard.
    void FadeIn();

    /// Knows every effect of the registry. Those that players build are added from above.
    FxDescriptorManager& Manager() noexcept { return m_manager; }
    /// A chain of one effect from each category, for when there is no preset.
    void InsertAllFx();

    /// Looks after effects that broke while they played. Called every few dozen milliseconds.
    void Mend();

private:
    /// The main thread asks for the odd ones, the audio thread answers with the even.
    enum FadeState { kSteady, kFadingOut, kFadedOut, kFadingIn };

    bool IsPlaying() const noexcept;
    void TakeInput(const ProcessBuffers& buffers, FadeState state) noexcept;
    void Fade(const ProcessBuffers& buffers, FadeState state) noexcept;

    FxDescriptorManager m_manager;
    BufferBank m_input;
    std::atomic<FadeState> m_fadeState = kSteady;
    int m_fadedIn = 0;                 // frames since the chain began to come back
    int m_fadedOut = 0;                // and since it began to fall
    std::atomic<bool> m_muted = true;  // the microphone would hear the speaker
    std::atomic<int64_t> m_lastBlock = 0;
    bool m_suspended = false;
};
