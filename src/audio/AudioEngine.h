#pragma once

#include <memory>

#include "audio/io/QKAudiobus.h"
#include "audio/render/AudioGraph.h"
#include "audio/render/CMainModel.h"
#include "core/AppPreference.h"
#include "core/files/folders.h"
#include "engine/chain/SoundFlowModel.h"

/// All that makes the sound, from the settings to the sound card. Main thread.
///
/// It follows these settings whenever they are announced: "Main.AudioDevice" (an id from
/// audioIO().devices(), "" for the best there is), "Main.HighSoundQuality", "Main.UltraLowLatency",
/// "Main.InputChannel", "Main.OutputType" and "Main.BackgroundAudioMode". The first three count
/// once sound has run with them: if they silence what played, the last good ones return and the
/// player is told.
class AudioEngine {
public:
    explicit AudioEngine(std::shared_ptr<AudioSystem> system = systemAudio());
    /// Fades out and stops.
    ~AudioEngine();

    /// Builds the tree of processors and starts looking for a device; the sound begins as soon as
    /// there is one. The chain is empty. `graphFile` is the tree's description.
    Result<void> start(const std::filesystem::path& graphFile = resourcePath() / "AudioGraph.xml");
    /// Keeps the sound going; called every few dozen milliseconds.
    void poll();
    /// Fades out, and leaves the device to others: at the end.
    void stop();

    /// The output slider, 0 to 1. What isn't finite is ignored, the rest bounded.
    void setVolume(float position);
    float volume() const { return m_volume; }
    /// Into the settings. That also happens when it has come to rest, and at the sound's end.
    void saveVolume() const;

    QKAudioIO& audioIO() { return *m_audioIO; }
    QKAudiobus& audiobus() { return *m_audiobus; }
    /// These exist once start has succeeded.
    CMainModel& mainModel() { return *m_mainModel; }
    AudioGraph& graph() { return *m_graph; }
    SoundFlowModel& chain() { return *m_chain; }

private:
    Result<void> buildGraph(const std::filesystem::path& file);
    void followSettings();
    void useChoice();
    void judgeChoice();

    // In this order: what is further down uses what is above.
    std::unique_ptr<QKAudioIO> m_audioIO;
    std::shared_ptr<QKAudiobus> m_audiobus;
    std::unique_ptr<AudioGraph> m_graph;
    std::unique_ptr<CMainModel> m_mainModel;
    SoundFlowModel* m_chain = nullptr;  // in the graph
    float m_volume = 0.7f;
    std::optional<std::chrono::steady_clock::time_point> m_onTrialSince;  // the choice
    std::optional<std::chrono::steady_clock::time_point> m_playingSince;  // with it
    std::string m_playedBefore;                                           // the device's id
    std::optional<std::chrono::steady_clock::time_point> m_volumeMoved;   // and not stored since
    std::vector<AppStringSettingObserver> m_textSettings;
    std::vector<AppBoolSettingObserver> m_switches;
};
