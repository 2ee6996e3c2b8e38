#pragma once

#include "core/threads/CppLock.h"
#include "engine/graph/AudioProcessor.h"
#include "engine/graph/IMetronome.h"
#include "practice/disk/DiskThread.h"
#include "practice/tracks/RecorderFileBuffer.h"
#include "practice/tracks/TakeBuffer.h"

enum class RecorderState { Standing, Counting, Playing, Recording };

/// The eight-track recorder in the tree: stores its input in one track, and adds the others to it.
/// A command takes effect between two blocks, under a lock that it holds for microseconds, so none
/// needs a block to come. RecorderTransport works it; what is public belongs to the main thread.
class RecorderModel : public qk::audioprocessor::AudioProcessor {
public:
    ~RecorderModel() override;

    /// Before the first run. It outlives all runs.
    void setMetronome(IMetronome& metronome) { m_metronome = &metronome; }
    IMetronome& metronome() { return *m_metronome; }
    /// While it stands: takes up the track files of a folder, also after they were changed.
    void setFolder(const std::filesystem::path& folder);
    void setChannels(const RecorderChannels& channels);

    /// Also ends a recording, and goes on playing.
    void play();
    /// After so many beats, during which it stands or plays as before.
    void record(int track, int countInBeats);
    void stand();
    /// While it stands.
    void rewind();
    void setFastForward(bool isOn) { m_stride = isOn ? 2 : 1; }

    RecorderState state() const { return m_state; }
    bool isFastForward() const { return m_stride > 1; }
    /// 0 until there is one.
    int rateHz() const { return m_rateHz; }
    int64_t position() const { return m_position; }
    /// Of the position, from the start of its measure.
    double beat() const noexcept;
    /// The click goes on from there, unless a loop keeps the time. Any thread.
    void alignClick() noexcept;
    /// Some of a take is not on the disk yet.
    bool isWriting() const { return !m_take.isFree(); }
    int64_t takeStart() const { return m_take.start(); }
    int64_t framesOf(int track) const { return m_tracks[track].frames; }
    float takePeak(int track, int channel) { return m_mixer.takePeak(track, channel); }
    /// The track of a take that is complete on the disk, once; else -1.
    int takenTrack() { return m_takenTrack.exchange(-1); }
    /// Why a recording can't go on, once.
    Result<void> takeFailure();
    /// Until the take is written and the rings are full. Any thread but the audio thread.
    void waitForDisk() {
        writer.waitUntilIdle();
        reader.waitUntilIdle();
    }

    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "recorder"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    /// The tracks are read by one thread and the take is written by another: a disk that is slow to
    /// write doesn't silence them.
    DiskThread reader, writer;

private:
    static constexpr int kSliceFrames = RecorderMixer::kRampFrames;

    struct Track {
        std::array<RecorderFileBuffer, kTrackChannels> buffers;
        std::atomic<int64_t> frames = 0;
    };
    struct Scratch {
        StereoSlice first(int frames) noexcept {
            return {std::span(samples[0]).first(frames), std::span(samples[1]).first(frames)};
        }
        alignas(64) std::array<std::array<float, kSliceFrames>, kTrackChannels> samples = {};
    };

    void start(RecorderState state, int track, int countInBeats);
    void closeTake();
    void prime();

    // Under the lock: recorderBlocks.cpp.
    bool arePrimed() const noexcept { return m_primesDone == m_primesWanted; }
    int countIn(int frames) noexcept;
    void beginTake() noexcept;
    void renderSlice(const StereoSlice& sound) noexcept;
    void addTracks(const StereoSlice& sum, bool fadesOut) noexcept;
    bool fetch(Track& track, const StereoSlice& sound) noexcept;
    void moveOn(int frames) noexcept;
    void renderFadeOut() noexcept;
    void addFadeOut(const StereoSlice& sum) noexcept;

    void writeTake(bool isOver);  // the writer
    void fillRings();             // the reader

    std::atomic<RecorderState> m_state = RecorderState::Standing;
    std::atomic<int64_t> m_position = 0;
    std::atomic<int> m_stride = 1;
    std::atomic<int> m_rateHz = 0;
    std::atomic<bool> m_sumsToMono = false;
    std::atomic<bool> m_isNeeded = false;  // it runs, or something still fades
    std::atomic<bool> m_hasOverrun = false;
    std::atomic<int> m_takenTrack = -1;
    // The rings may be read while they were filled anew as often as that was asked for.
    std::atomic<unsigned> m_primesWanted = 0;
    std::atomic<unsigned> m_primesDone = 0;
    IMetronome* m_metronome = nullptr;

    CppLock m_lock;  // around the members of this paragraph
    bool m_isMoving = false;
    bool m_isLate = false;  // the tracks wait for the disk, and the click has run ahead
    int m_wantedTrack = -1;
    int m_recordingTrack = -1;
    double m_beatsLeft = 0.0;
    int m_fadeOutFrame = kSliceFrames;
    RecorderMixer m_mixer;
    Scratch m_slice, m_trackSlice, m_fadeOut;

    std::array<Track, kTracks> m_tracks;
    TakeBuffer m_take;
    std::filesystem::path m_folder;  // the writer's
    std::mutex m_failureLock;
    Result<void> m_failure;
};
