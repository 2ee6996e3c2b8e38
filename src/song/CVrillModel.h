#pragma once

#include <atomic>
#include <filesystem>

#include "engine/graph/AudioProcessor.h"
#include "engine/graph/Observable.h"
#include "song/BufferingStream.h"
#include "song/SongMixer.h"

class CVrillModelObserver : public IObserver {
public:
    /// The loop's switch or its region.
    virtual void OnLoopSettingChanged() {}
    /// Speed, pitch or volume.
    virtual void OnKnobsChanged() {}
    /// A load has come to its end, also one that a new sample rate began.
    virtual void OnSongOpened(const Result<void>& /*opened*/) {}
};

/// The song player in the tree: adds a song to the guitar, slower or faster, higher or lower, in a
/// loop. It is active while it plays. Positions are frames at the tree's rate. Main thread, and
/// nothing here waits for the file or for a block.
class CVrillModel : public qk::audioprocessor::AudioProcessor,
                    public Observable<CVrillModelObserver> {
public:
    static constexpr float kSlowest = 0.25f;
    static constexpr float kFastest = 2.0f;
    static constexpr float kMostSemitones = 5.0f;

    /// Stops, and begins to open the file; an empty path leaves the model without a song. It may be
    /// told to play at once, and does when the song has opened.
    void loadSong(const std::filesystem::path& file);
    bool isLoading() const { return m_isLoading; }
    bool hasSong() const { return m_length.has_value(); }
    /// As it was last given to loadSong.
    const std::filesystem::path& songPath() const { return m_songPath; }
    int getSongLength() const { return m_length.value_or(0); }
    /// The file ends too early: the song plays as far as it goes.
    bool isCut() const { return m_isCut; }
    int songSampleRate() const { return m_rateHz; }

    void play();
    void pause();
    void setPosition(int frame);
    /// Of what is being heard.
    int getPosition() const { return m_bufferingStream.getPosition(); }
    /// The ends may come in any order. A region under 256 frames doesn't loop.
    void setLoop(bool on, int start, int end);
    SongLoop getLoop() const { return m_loop; }

    // Values are bounded, and ignored unless they are finite. Any thread may read them.
    float speed() const { return m_speed; }
    void setSpeed(float factor);
    float pitch() const { return m_pitch; }
    void setPitch(float semitones);
    /// 0 to 1, over 48 dB; 0.5 is unity gain.
    float volume() const { return m_volume; }
    void setVolume(float value);

    /// Takes up what the other threads have to tell: the song has opened, or ended. Called every
    /// few dozen milliseconds while it loads or plays.
    void poll();
    /// For runs without a clock: the read-ahead does all that it can.
    void waitForReadAhead() { m_bufferingStream.waitUntilIdle(); }
    /// False when the next block may find nothing to play.
    bool isFed() { return m_bufferingStream.ring().isFed(); }

    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "VrillModel"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

private:
    void finishLoad(const Result<BufferingStream::Opened>& song);
    void reopen(double growth);
    void setStretch(std::atomic<float>& knob, float value, float lowest, float highest);
    SongLoop playedLoop() const;
    void tellReadAhead(bool isBuffering);
    void takeNewSettings();

    std::atomic<float> m_speed = 1.0f;
    std::atomic<float> m_volume = 0.5f;
    std::atomic<float> m_pitch = 0.0f;
    std::atomic<bool> m_hasRendered = false;  // since it was told to play
    SongLoop m_loop;
    std::filesystem::path m_songPath;
    std::optional<int> m_length;
    bool m_isCut = false;
    bool m_isLoading = false;
    int m_rateHz = 0;  // until the tree has one
    SongMixer m_mixer;
    BufferingStream m_bufferingStream;
};

/// Brings the song player into the tree of processors. Before the engine starts.
void addSongElement();
