#pragma once

#include <string>

#include "core/threads/CppLock.h"
#include "dsp/envelopes/Glide.h"
#include "engine/graph/AudioProcessor.h"
#include "engine/graph/IMetronome.h"
#include "practice/disk/DiskThread.h"
#include "practice/looper/LoopPlayer.h"
#include "practice/looper/SamplerStatus.h"
#include "practice/looper/TakeRecorder.h"

/// The looper in the tree: records the left channel, and adds the loop to all channels. Beside the
/// loop the guitar has a level of its own. Buttons, blocks and the disk thread each tell of events,
/// which move its status on as kSamplerSteps has it, under one lock that is held for microseconds.
/// SamplerTransport works it; what is public belongs to the main thread.
class CSamplerModel : public qk::audioprocessor::AudioProcessor {
public:
    /// What the disk thread has to tell.
    struct News {
        enum class Origin { Files, Recording, Undo };

        std::optional<Result<Take>> take;  // the take is another one now
        Origin origin = Origin::Files;     // of the take
        bool hasReplaced = false;          // with the take: Undo would bring back another one
        bool wasTooShort = false;          // a recording, to be kept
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

    /// What follows a recording that is about to end: Playing, Overdubbing or Stopped.
    void goOnWith(SamplerStatus next) { m_next = next; }
    /// The same for set bars, in their last half beat. False before that, and for any others.
    bool barsGoOnWith(SamplerStatus next);
    /// Whether the loop is about to follow its recording, or has done so by itself within the last
    /// second; that it tells once.
    bool hasJustFollowed();
    void toggleOverdub() { tell(SamplerEvent::Overdub); }
    void undoPlaying();
    void stop();
    /// Ends the run from any state without the help of a block. The disk thread does the rest.
    void finishWithoutBlocks();
    /// Whether a block has come since the last call.
    bool hasRendered() { return m_hasRendered.exchange(false); }
    void waitForDisk() { disk.waitUntilIdle(); }

    int Process(const ProcessBuffers& buffers) noexcept override;
    std::string GetName() override { return "SamplerModel"; }
    void SetFormat(const SystemParam& format, uint32_t mask) override;

    // From 0 to 1: in the middle the loop and the guitar are as loud as they were played.
    std::atomic<float> trackLevel = 0.5f;
    std::atomic<float> guitarLevel = 0.5f;
    static constexpr float gainOf(float level) noexcept { return 2.0f * level; }
    /// For runs without a clock: the audio thread has changed status or bar at this frame of its
    /// block.
    std::function<void(int frame, SamplerStatus status, int bar)> traced;

    /// Its file work is done here, and nobody else's: a flush may keep it for a second.
    DiskThread disk;

private:
    using DiskTask = void (CSamplerModel::*)();
    /// What the audio thread does with a packet.
    enum class Run { None, Recording, Playing };

    /// False if the event means nothing in this status.
    bool tell(SamplerEvent event);

    // Under the lock: samplerBlocks.cpp.
    int render(const ProcessBuffers& buffers) noexcept;
    void renderSlice(const ProcessBuffers& buffers) noexcept;
    // Under the lock: samplerPackets.cpp.
    bool moveOn(SamplerEvent event) noexcept;
    void endAtBarLine() noexcept;
    void beginRun(std::span<const float> input) noexcept;
    bool isTimeToRecord(std::span<const float> input) noexcept;
    void beginPlaying() noexcept;
    void beginRecordedPacket() noexcept;
    int packetsRecorded() const noexcept {
        return (m_recorder.recorded() + kPacketFrames - 1) / kPacketFrames;
    }
    void beginPlayedPacket() noexcept;
    void endRecordedPacket() noexcept;
    void endPlayedPacket() noexcept;
    void endTailPacket() noexcept;
    void closeLoop() noexcept;
    void alignClick(const Take& take, int position) noexcept;
    void show(int bar) noexcept;
    void callDisk() noexcept;
    template <DiskTask task>
    void post() noexcept;

    // The disk thread.
    void catchUp();
    void refuseLayers();
    void markEnd() { check(m_recorder.markEnd()); }
    void endRecording();
    void keepRecording();
    bool makeTake();
    void openTake(const Take& take, SamplerEvent opened);
    bool beginPass(SamplerEvent opened);
    void endPlaying();
    void undoFiles();
    void rest();
    bool check(const Result<void>& done);
    void readTake(News::Origin origin);

    std::atomic<SamplerStatus> m_status = SamplerStatus::NoBuffers;  // changes under the lock
    std::atomic<int> m_rateHz = 0;
    std::atomic<int> m_bar = 0;
    std::atomic<int> m_packetsElapsed = 0;
    std::atomic<bool> m_hasRendered = false;
    std::atomic<bool> m_isDiskCalled = false;
    std::atomic<SamplerStatus> m_next = SamplerStatus::Stopped;  // after the recording
    IMetronome* m_metronome = nullptr;

    TakeRecorder m_recorder;
    LoopRing m_ring;

    CppLock m_lock;  // around the members of this paragraph
    Run m_run = Run::None;
    SamplerStartMode m_startMode = SamplerStartMode::CountIn;
    int64_t m_framesCounted = 0;
    static constexpr int64_t kLongAgo = int64_t{1} << 40;
    int64_t m_sinceLine = kLongAgo;  // frames, since the line at which the first pass begins
    int m_undoFrom = 0;              // the first layer to take back; 0 while there is none
    int m_blockFrame = 0;
    int m_blockLength = 0;
    int m_packetFrame = 0;
    int m_packetLength = kPacketFrames;  // the last one of a loop is shorter
    Packet m_recorded = {};              // what the packet adds to the recording
    Packet m_lastInput = {};  // a ring buffer: the newest frame lies before m_packetFrame
    int m_stopDelay = 0;      // packets, once the player has stopped
    int m_tailLeft = 0;       // packets that are still recorded while the first pass plays
    float m_lastGain = 1.0f;  // at the end of the recorded packet
    Glide m_track, m_guitar;
    LoopPlayer m_player{m_ring};

    // The disk thread reads these once the run has ended.
    Take m_recording;  // without a length while nobody knows where it ends
    bool m_hasOverrun = false;

    // The disk thread's.
    bool m_isStreaming = false;
    std::string m_lastFailure;  // of this run

    std::mutex m_newsLock;
    News m_news;
};
