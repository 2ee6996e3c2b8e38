#pragma once

#include <chrono>
#include <optional>

#include "audio/AudioEdge.h"
#include "audio/DeviceSearch.h"
#include "audio/QKAudioIOPluginAgent.h"
#include "model/QKCollection.h"

/// Posted when the sound has started or stopped, or could not: "success", "activeState", "error".
inline constexpr char kAudioSessionActiveStateChange[] =
    "AudioSessionActiveStateChangeNotification";

/// The way to the sound card and back. It looks for a device, keeps one, and gets it back after an
/// interruption; sound runs while the property "active" is true and there is a device. Main thread.
///
/// | property                | what a change does                                             |
/// |-------------------------|----------------------------------------------------------------|
/// | "active"                | starts or stops the sound                                      |
/// | "sampleRate"            | rate of the tree of processors, from the next start on         |
/// | "preferredBufferDuration" | seconds, asked from the device when it is opened             |
/// | "allowBackgroundMode"   | whether the sound goes on while the window is minimised        |
/// | "fadeInTime", "fadeOutTime" | seconds                                                    |
/// | "inputDeviceType", "outputDeviceType" | follow the device; see AudioRoute                |
/// | "blockFrames"           | follows the device: length of every block while it runs        |
/// | "device"                | id of the device that is open, "" without one                  |
///
/// Events: "interruptBegin", "interruptEnd".
class QKAudioIO : public QKModel {
public:
    using Clock = std::chrono::steady_clock;

    explicit QKAudioIO(std::shared_ptr<AudioSystem> system = systemAudio());
    ~QKAudioIO() override;

    /// Before the sound starts. Without one, the input is heard.
    void setProcess(ProcessBlock* process) { m_renderer.setProcess(process); }

    void fadeIn();
    /// Returns when the sound has faded, "fadeOutTime" at most, and the device is left alone.
    void fadeOutAndStop();
    /// Does all that has to be done from time to time; called every few dozen milliseconds.
    void Poll(Clock::time_point now = Clock::now());

    /// The device that the player wants, "" for the best there is; others stand in for it. While no
    /// sound is running.
    void preferDevice(const std::string& id);
    /// What can be chosen, the best first.
    std::vector<DeviceInfo> devices() const { return m_system->list(); }
    const DeviceInfo& openDevice() const { return m_info; }
    /// What the device really does.
    DeviceFormat deviceFormat() const { return m_format; }
    /// Whether the device has called for sound lately.
    bool isPlaying() const { return m_started && m_edge.periods() > 0; }
    /// Whether the sound goes before everything else that the machine does. Nothing while there is
    /// none.
    std::optional<bool> isRealtime() const;
    /// Why there is no sound, or why not from the device that the player wants; "" otherwise.
    const std::string& trouble() const { return m_trouble; }

    void addAgent(const std::shared_ptr<QKAudioIOPluginAgent>& agent) {
        audioPluginAgents.add(QKValue(agent));
    }
    bool anyAudioPluginAgentConnected() const;
    QKCollection audioPluginAgents;

    /// Whether another program is wired to the ports for other programs.
    bool isOtherProgramConnected() const { return m_device && m_device->isOtherProgramConnected(); }

    /// The window was minimised or closed, and came back.
    void enterBackground();
    void becomeActive();
    bool isInBackground() const { return m_background; }
    void setNeedToActiveAfterAppBecomeActive() { m_reactivate = true; }
    void reactivateIfNeeded();

protected:
    void innerSet(const std::string& key, const QKValue& from, const QKValue& to) override;

private:
    struct Order {
        std::string preferred;
        DeviceFormat wish;

        bool operator==(const Order&) const = default;
    };

    void activate();
    void deactivate();
    void start();
    void stop();
    void release();
    void look(int attempts);
    std::vector<DeviceInfo> candidates() const;
    DeviceFormat wish() const;
    void accept(Result<FoundDevice> found);
    std::string whyNotPreferred(const std::string& refusals) const;
    void fail(const std::string& reason);
    void watch(Clock::time_point now);
    void askForPriority();
    bool hasBetterDevice();
    void interrupt(Clock::time_point now);
    void refreshRoute();
    void report(bool success, bool activeState, const std::string& error);

    std::shared_ptr<AudioSystem> m_system;
    QKAudioIORenderer m_renderer;
    AudioEdge m_edge{m_renderer};
    DeviceSearch m_search;
    DeviceInfo m_info;
    std::unique_ptr<AudioDevice> m_device;
    Order m_searched;
    std::string m_preferred;
    std::string m_silent;  // a device that opened, but never called for sound
    std::string m_trouble;
    std::vector<DeviceInfo> m_known;  // devices at the last look
    DeviceFormat m_format;
    bool m_started = false;
    bool m_realtime = false;
    bool m_interrupted = false;
    bool m_reactivate = false;
    bool m_background = false;
    uint32_t m_seenPeriods = 0;
    Clock::time_point m_lastSound{};
    Clock::time_point m_nextLook{};
    Clock::time_point m_serverReturns{};  // until then, no other device takes its place
};
