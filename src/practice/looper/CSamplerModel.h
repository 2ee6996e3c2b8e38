#pragma once

#include <string>

#include "engine/graph/AudioProcessor.h"
#include "engine/graph/IMetronome.h"
#include "practice/disk/DiskThread.h"
#include "practice/looper/LoopPlayer.h"
#include "practice/looper/SamplerLevel.h"
#include "practice/looper/SamplerStatus.h"
#include "practice/looper/TakeRecorder.h"

/// The looper in the tree: records the left channel, passes all channels at the guitar level, and
/// adds the loop to them. While it isn't active the guitar's gain is 1. Its status is one atomic
/// that all three threads move on, each by compare-and-swap where another could be faster.
/// SamplerTransport works it; what is public belongs to the main thread.
class CSamplerModel : public qk::audioprocessor::AudioProcessor {
public:
    /// What the disk thread has to tell.
    struct News {
        std::optional<Result<Take>> take;  // the take is another one now
        std::vector<std::string> failures;
    };

    ~CSamplerModel() override;

    /// Before the first run. It outlives all runs.
    void setMetronome(IMetronome& metronome) { m_metronome = &metronome; }
    SamplerStatus status() const { return m_status; }
    int rateHz() const { return m_rateHz; }
    /// From 1; 0 while it neither records nor plays.
    int bar() const { return m_bar; }
    /// Whole packets that were recorded, or played in this pass.
    int packetsElapsed() const { return m_packetsElapsed; }
    News takeNews();

    // While it is Empty or Stopped.
    /// With `bars` above 0 the recording ends by itself after so many, and plays.
    void arm(float tempo, int beatsPerMeasure, SamplerStartMode start, int bars);
    void open(const Take& take, bool overdubs);
    void undoStopped();
    /// After somebody else has replaced the take file.
    void lookAtTake();

    void toggleOverdub();
    void undoPlaying() { m_isUndoWanted = true; }
    void stop();
    /// Ends the run from any state without the help of a block. The disk thread does the rest.
    void finishWithoutBlocks();
    /// Whether a block has come since the last call.
    bool hasRendered() { return m_hasRendered.exchange(false); }
    void waitForDisk() { m_disk->waitUntilIdle(); }

    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "SamplerModel"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    std::atomic<float> trackLevel = 0.5f;
    std::atomic<float> guitarLevel = 0.5f;
    /// For runs without a clock: the audio thread has changed status or bar at this frame of its
    /// block.
    std::function<void(int frame, SamplerStatus status, int bar)> traced;

private:
    using Status = SamplerStatus;
    using DiskTask = void (CSamplerModel::*)();
    /// What the audio thread does with a packet. A Pause lies between a recording and its first
    /// pass.
    enum class Run { None, Recording, Pause, Playing };

    bool change(Status from, Status to) noexcept {
        return m_status.compare_exchange_strong(from, to);
    }

    // The audio thread, or whoever holds m_isHeld: samplerBlocks.cpp.
    void renderSlice(const ProcessBuffers& buffers, int count) noexcept;
    void beginRun(std::span<const float> input) noexcept;
    bool isTimeToRecord(std::span<const float> input) noexcept;
    void beginPlaying() noexcept;
    void beginRecordedPacket() noexcept;
    void beginPlayedPacket() noexcept;
    void endRecordedPacket() noexcept;
    void endPlayedPacket() noexcept;
    void alignClick(int position) noexcept;
    void handRecordingToRing() noexcept;
    void show(Status status, int bar) noexcept;
    void callDisk() noexcept;
    template <DiskTask task>
    void post() noexcept;

    // The disk thread.
    void catchUp();
    void endRecording();
    void endRecordingAndPlay();
    void endPlaying();
    void rest();
    bool check(const Result<void>& done);
    void readTake();

    std::atomic<Status> m_status = Status::NoBuffers;
    std::atomic<int> m_rateHz = 0;
    std::atomic<int> m_bar = 0;
    std::atomic<int> m_packetsElapsed = 0;
    std::atomic<bool> m_isUndoWanted = false;
    std::atomic<bool> m_hasRendered = false;
    std::atomic<bool> m_isDiskCalled = false;
    std::atomic<bool> m_hasOverrun = false;
    IMetronome* m_metronome = nullptr;

    // What arm() asks for.
    std::atomic<float> m_tempo = 120.0f;
    std::atomic<int> m_beatsPerMeasure = 4;
    std::atomic<SamplerStartMode> m_startMode = SamplerStartMode::CountIn;
    std::atomic<int> m_barsToRecord = 0;
    std::atomic<int64_t> m_framesCounted = 0;

    // The audio thread never waits for this: it lets a block through if the main thread has it.
    std::atomic<bool> m_isHeld = false;
    Run m_run = Run::None;
    Take m_recording;  // the disk thread reads it once the recording has ended
    int m_blockFrame = 0;
    int m_packetFrame = 0;
    int m_stopDelay = 0;      // packets
    float m_lastGain = 1.0f;  // at the end of the recorded packet
    bool m_hasLevels = false;
    SamplerLevel m_track;
    SamplerLevel m_guitar;
    TakeRecorder m_recorder;
    LoopRing m_ring;
    LoopPlayer m_player{m_ring};

    // The disk thread's.
    bool m_isStreaming = false;
    std::string m_lastFailure;  // of this run

    std::mutex m_newsLock;
    News m_news;
    std::shared_ptr<DiskThread> m_disk = DiskThread::shared();
};
