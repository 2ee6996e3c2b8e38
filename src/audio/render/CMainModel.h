#pragma once

#include "audio/io/QKAudioIO.h"
#include "audio/render/MainRenderBlock.h"
#include "engine/graph/IMetronome.h"

/// Holds the tree of processors and its format together, and starts and stops its sound. What a
/// block needs to know while it plays is set at `renderBlock`. Main thread.
class CMainModel : public IMetronomeObserver {
public:
    using AudioProcessor = qk::audioprocessor::AudioProcessor;

    /// All three outlive the main model's sound.
    CMainModel(AudioProcessor& root, QKAudioIO& audioIO, QKModel& otherPrograms);
    ~CMainModel() override;

    /// Brings the whole format to the tree and fades in. A new rate holds from here on.
    void Restart();
    void FadeOutAndStop() { m_audioIO.fadeOutAndStop(); }
    /// Half a second of silence in between.
    void FadeOutAndIn();

    /// The tempo of the tree follows the metronome.
    void ObserveMetronome(IMetronome* metronome);
    void metronomeSettingsChanged() override;
    void OnObservableWillDie() override { m_metronome = nullptr; }

    bool IsOutputMuted() const { return renderBlock.outputMuted; }
    void SetOutputMuted(bool muted) { renderBlock.outputMuted = muted; }
    /// Whether the microphone is off because it would hear the speaker.
    bool IsInputMuted() const { return renderBlock.inputMuted; }
    /// Whether the player hears it all the same, now and whenever this device is open.
    void PlayAnyway(bool wanted = true);
    bool IsPlayingAnyway() const { return mayHowl() && !IsInputMuted(); }

    MainRenderBlock renderBlock;
    SystemParam format{.sampleRate = 44100, .channels = 2, .allowMixWithOthers = true};

private:
    void OnAudioDeviceTypeChanged();
    void OnAudiobusConnectionChanged();
    void OnBlockFramesChanged();
    void ClassifyRoute();
    bool mayHowl() const;
    void updateInputMuteState();
    void Push(uint32_t mask);

    AudioProcessor& m_root;
    QKAudioIO& m_audioIO;
    QKModel& m_otherPrograms;
    IMetronome* m_metronome = nullptr;
    std::vector<Registration> m_registrations;
};
