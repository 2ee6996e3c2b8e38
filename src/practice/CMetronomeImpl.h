#pragma once

#include <array>
#include <atomic>
#include <limits>

#include "engine/graph/AudioProcessor.h"
#include "engine/graph/IMetronome.h"
#include "practice/CBeatSound.h"

/// Clicks on every beat, each at its sample, and gives the whole program its tempo.
class CMetronomeImpl : public IMetronome, public qk::audioprocessor::AudioProcessor {
public:
    void getTempoRange(float* minimum, float* maximum) override;
    float getTempo() override { return m_tempo; }
    void setTempo(float bpm) override;
    int getBeatsPerMeasure() override { return m_beatsPerMeasure; }
    void setBeatsPerMeasure(int beats) override;
    int getBeatSampleFactor() override;
    float getBeatPosition() override;
    void setBeatPosition(float beats) override;
    int getSoundPreset() override { return m_soundPreset; }
    void setSoundPreset(int preset) override;
    float getVolumeDB() override;
    void setVolumeDB(float db) override;

    bool isLocked() override { return m_locked; }
    void lockWithText(const std::wstring& text) override;
    std::wstring getLockText() override { return m_lockText; }
    void unlock() override { m_locked = false; }

    void activate() override { Activate(); }
    void deactivate() override { Deactivate(); }
    bool isActive() override { return active; }

    void Activate() override;
    void Deactivate() override;
    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "MetronomeImpl"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    /// For a count-in: after so many clicks it is silent, until it is switched off. Before it is
    /// switched on.
    void fallSilentAfter(int clicks) { m_clicksLeft = clicks; }

    /// Tells the observers if a beat has started since the last call. Main thread, often.
    void tellBeats();

    std::array<CBeatSoundPreset, 2> soundPresets;  // set up before the sound starts

private:
    static constexpr float kNowhere = std::numeric_limits<float>::quiet_NaN();
    static constexpr int kEndless = -1;

    void follow() noexcept;
    void startBeat() noexcept;
    bool playClick(std::span<float> out) noexcept;

    std::atomic<float> m_tempo = 60.0f;
    std::atomic<int> m_beatsPerMeasure = 4;
    std::atomic<int> m_soundPreset = 0;
    std::atomic<float> m_gain = 1.0f;
    std::atomic<int32_t> m_rateHz = 0;
    std::atomic<float> m_position = 0.0f;
    std::atomic<float> m_wantedPosition = 0.0f;  // the audio thread takes it up
    std::atomic<uint32_t> m_beatsStarted = 0;
    std::atomic<int> m_clicksLeft = kEndless;
    uint32_t m_beatsTold = 0;
    std::atomic<bool> m_locked = false;
    std::wstring m_lockText;

    // The audio thread's. The time to the next beat is counted down, so that none is lost or played
    // twice whatever is rounded.
    double m_framesPerBeat = 0.0;
    double m_framesToBeat = 0.0;
    int m_nextBeat = 0;
    const AutoBuffer* m_playingBuffer = nullptr;
    std::size_t m_played = 0;
    bool m_isCut = false;  // switched off in the middle of the click, which fades out
    float m_fade = 1.0f;
};
