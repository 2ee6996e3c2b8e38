#pragma once

#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "dsp/envelopes/Glide.h"
#include "effects/MultiChannelFx.h"
#include "engine/chain/FxState.h"
#include "engine/chain/IFxDescriptor.h"
#include "engine/graph/AudioProcessor.h"
#include "engine/graph/Observable.h"

class CFx;

/// Hears what happens to one effect of the chain.
class IFxObserver : public IObserver {
public:
    virtual void OnFxActiveStateChanged(CFx* /*fx*/) {}
    virtual void OnFxParameterValueChanged(CFx* /*fx*/, int /*index*/) {}
    /// It broke twice within a second and was switched off.
    virtual void OnFxFailed(CFx* /*fx*/) {}
};

/// An effect in the chain: what it was made from, whether it is on, and who wants to know. Except
/// for Process, everything is called on the main thread.
class CFx : public qk::audioprocessor::AudioProcessor, public Observable<IFxObserver> {
public:
    /// `descriptor` outlives the effect. Without `effect` the sound passes unchanged.
    CFx(IFxDescriptor* descriptor, std::unique_ptr<DSPLib::MultiChannelFx> effect)
        : m_descriptor(descriptor), m_effect(std::move(effect)) {}

    /// Switches on afresh, with a short fade; Deactivate switches off. Activate of the base class
    /// only sets the flag.
    virtual void ActivateFx();
    void Deactivate() override;
    /// Starts afresh: no sound remembered, every glide at its target. While it is on, only when
    /// the chain is faded out.
    virtual void Clear();
    void Suspend() override { Clear(); }
    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override;
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    virtual int GetParameterCount();
    virtual float GetParameter(int index);
    virtual void SetParameter(int index, float value);
    /// A foot pedal moves its treadle, which changes no sound that is kept: see StoredParameter.
    void MoveTreadle(int index, float position);
    /// The value that belongs to the sound: a treadle under a foot has that from before.
    float StoredParameter(int index);
    std::wstring GetParameterText(int index);
    void ResetFx();
    void ProcessLocked(const IFxCommon::ProcessParam& param) noexcept;

    // Packs may lack something, and come in other versions, while presets keep their values.

    /// By index, what the parameters turn: another version may number them anew.
    virtual std::map<int, std::string> Turned() { return {}; }
    /// The same for presets of older builds, which don't say it; empty while nothing has changed.
    std::map<int, std::string> turnedAtFirst;
    /// What the pack gives to its parameters; an older preset doesn't know them all.
    std::map<int, float> inPack;
    /// False for one that the pack can't hold yet, until it is set. Nobody keeps a value for it.
    virtual bool HasValue(int /*index*/) { return true; }
    /// How it was last set, while it has no parameters: its pack can't be read.
    FxState unread;
    /// Before another preset sets it: a pack that had trouble may be whole by now.
    virtual void ReadAgain() {}

    IFxDescriptor* GetDescriptor() const noexcept { return m_descriptor; }
    std::wstring GetDescriptorId() const { return m_descriptor->GetId(); }
    /// The effect itself, for its parameter table and meters.
    DSPLib::MultiChannelFx* GetEffect() const noexcept { return m_effect.get(); }

    /// The gain of all that it plays, which presets keep. No knob shows it: see keepLoudness and
    /// EffectEntry::startDb. It stays within 40 dB up and down.
    void SetTrim(float gain) noexcept { m_trim = std::clamp(gain, kLeastTrim, kMostTrim); }
    float Trim() const noexcept { return m_trim; }
    static constexpr float kLeastTrim = 0.01f, kMostTrim = 100.0f;

    /// Whether it has two channels of its own.
    virtual bool IsStereo() const noexcept { return m_effect && m_effect->isStereo(); }
    /// 1: runs once, and all channels get the result. 2: each channel runs through an instance.
    void SetChannels(int channels);

    /// Runs the effect over silence until its glides and its switch have arrived, when something
    /// was changed since it last did. The chain is faded out meanwhile.
    virtual void Settle();
    /// What changed so far arrives while it plays.
    void ForgetChanges() noexcept { m_changed = false; }
    /// For whoever changes the sound without its help.
    void NoteChange() noexcept { m_changed = true; }
    /// Replaces the effect by a fresh one when it has broken, and switches it off when that breaks
    /// within a second, too.
    virtual void Mend();

private:
    bool HasParameter(int index);
    void ApplyTrim(const ProcessBuffers& buffers) noexcept;

    IFxDescriptor* m_descriptor;
    std::unique_ptr<DSPLib::MultiChannelFx> m_effect;
    int m_channels = 1;
    bool m_changed = true;                              // since it last settled
    std::optional<std::pair<int, float>> m_beforeFoot;  // the treadle, and what it is stored as
    std::chrono::steady_clock::time_point m_mended{};
    std::atomic<float> m_trim = 1.0f;
    Glide m_trimHeard;
};
