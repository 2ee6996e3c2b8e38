#pragma once

#include <functional>

#include "audio/devices/DeviceKeeper.h"
#include "audio/devices/realtimePriority.h"
#include "audio/io/AudioEdge.h"
#include "audio/io/QKAudioIOPluginAgent.h"
#include "audio/io/SoundState.h"
#include "model/QKCollection.h"

/// Posted when the sound has started or stopped, or could not: "success", "activeState", "error".
inline constexpr char kAudioSessionActiveStateChange[] =
    "AudioSessionActiveStateChangeNotification";

/// The way to the sound card and back. Sound runs while the property kActive is true and there is a
/// device; after an interruption it comes back by itself. Events: "interruptBegin", "interruptEnd".
/// Main thread.
class QKAudioIO : public QKModel {
public:
    static constexpr char kActive[] = "active";  // setting it starts or stops the sound
    /// Whether the sound goes on while the window is minimised.
    static constexpr char kAllowBackgroundMode[] = "allowBackgroundMode";
    static constexpr char kFadeInTime[] = "fadeInTime";  // in seconds
    static constexpr char kFadeOutTime[] = "fadeOutTime";

    // From the next start on.
    static constexpr char kSampleRate[] = "sampleRate";  // of the tree of processors
    /// In seconds, which the device is asked for.
    static constexpr char kPreferredBufferDuration[] = "preferredBufferDuration";

    // Only stored.
    static constexpr char kChannels[] = "channels";
    static constexpr char kAllowMixWithOthers[] = "allowMixWithOthers";

    // These follow the device.
    static constexpr char kDevice[] = "device";  // its id, "" without one
    static constexpr char kInputDeviceType[] = "inputDeviceType";
    static constexpr char kOutputDeviceType[] = "outputDeviceType";
    static constexpr char kBlockFrames[] = "blockFrames";  // of all blocks from the next start on

    using Clock = DeviceKeeper::Clock;

    explicit QKAudioIO(std::shared_ptr<AudioSystem> system = systemAudio());
    ~QKAudioIO() override { stopDevice(); }

    /// Before the sound starts. Without one, the input is heard.
    void setProcess(ProcessBlock* process) { m_renderer.setProcess(process); }

    void fadeIn();
    /// Returns when the sound has faded, after kFadeOutTime at most, and the device has stopped.
    void fadeOutAndStop();
    /// Leaves the device to others, a server too. After the sound has stopped.
    void release() { m_keeper.release(); }
    /// Does all that has to be done from time to time; called every few dozen milliseconds.
    void poll(Clock::time_point now = Clock::now());

    /// What can be chosen, the best first.
    std::vector<DeviceInfo> devices() const { return m_keeper.list(); }
    /// One of them, or "" for the best; others stand in for it. While no sound is running, unless
    /// the device stays.
    void preferDevice(const std::string& id);
    bool staysWith(const std::string& id) const { return isPlaying() && m_keeper.staysWith(id); }
    const DeviceInfo& openDevice() const { return m_keeper.info(); }
    /// Its device types.
    AudioRoute route() const { return {getStr(kInputDeviceType), getStr(kOutputDeviceType)}; }
    /// What a device is asked for, from the next start on.
    DeviceFormat wish() const;
    /// What the device really does.
    const DeviceFormat& deviceFormat() const { return m_format; }
    /// From the guitar to the speaker.
    double delaySeconds() const;
    /// A sound server may keep its own period, whatever kPreferredBufferDuration asks for.
    bool isServersPeriod() const;
    /// Whether the device calls for sound.
    bool isPlaying() const { return m_seenPeriods > 0; }
    /// Whether the sound goes before all other work of the machine. Nothing while there is none.
    std::optional<bool> isRealtime() const;
    /// Why there is no sound, or why not from the device that the player wants or the server that
    /// was lost; "" otherwise.
    const std::string& trouble() const { return m_trouble; }
    /// Why a worse device plays than the chosen one, or than an interface that is plugged in; ""
    /// otherwise.
    const std::string& whyNoInterface() const { return m_noInterface; }
    /// The name of the open device, if it stays once it is preferred; "" if that is a server which
    /// would change its card all the same.
    std::string deviceToKeep() const;
    /// Why a device brings no sound, although it opens; "" if that isn't known of it.
    std::string whySilent(const std::string& id) const { return m_keeper.whySilent(id); }
    /// Of a device that plays, such as that nothing is wired to it.
    const DeviceComplaint& complaint() const { return m_complaint; }

    /// While it says so, no device takes the place of the one that plays, but for one that went in
    /// the midst of the take and is back.
    std::function<bool()> isRecording = [] { return false; };

    QKCollection audioPluginAgents;
    bool anyAudioPluginAgentHeard() const;
    /// Those that are wired to the ports for other programs.
    std::vector<OtherProgram> otherPrograms() const { return m_keeper.news().otherPrograms; }
    /// Whether a program needs the sound, by whatever port: also while the window is minimised.
    bool isNeededByOthers() const { return m_keeper.isNeededByOthers(); }

    /// The window was minimised or closed, and came back.
    void enterBackground();
    void becomeActive();
    bool isInBackground() const { return m_isInBackground; }
    void setNeedToActiveAfterAppBecomeActive() { go(SoundEvent::Hide); }

protected:
    void innerSet(const std::string& key, const QKValue& from, const QKValue& to) override;

private:
    /// All that changes the state comes through here.
    void go(SoundEvent event);
    void seek();
    void startDevice();
    void stopDevice();
    void restart();
    bool mayKeepBlocks() const;
    void noteFirstPeriod();
    bool isWanted() const;
    void accept(Result<FoundDevice> found);
    void watch();
    void lookForBetter();
    void lose(const char* how);
    void refreshDevice();
    void fail(const std::string& reason);
    void setTrouble(std::string trouble);
    void waitForFade();

    QKAudioIORenderer m_renderer;
    AudioEdge m_edge{m_renderer};
    DeviceKeeper m_keeper;  // closes the device before the edge goes
    RealtimeKeeper m_priority;
    DeviceFormat m_format;
    std::string m_trouble;
    DeviceComplaint m_complaint;
    std::string m_told;         // the last trouble that was reported
    std::string m_noInterface;  // why
    SoundState m_state = SoundState::Off;
    bool m_isInBackground = false;
    uint32_t m_seenPeriods = 0;  // since the device started
    Clock::time_point m_now{};   // at the last poll
    Clock::time_point m_nextLook{};
    std::optional<Clock::time_point> m_lastSound;
};
