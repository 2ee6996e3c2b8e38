#include "audio/io/QKAudioIO.h"

#include <algorithm>
#include <cmath>
#include <thread>

#include "audio/devices/realtimePriority.h"
#include "core/debugOutput.h"
#include "core/events/notifications.h"

namespace {

using namespace std::chrono_literals;

constexpr int kActivationAttempts = 9;
constexpr auto kLookEvery = 1s;
constexpr auto kAnswerLimit = 15s;  // a search that takes longer has met a server that hangs
constexpr auto kSilenceLimit = 3s;  // a device that takes longer for a period has failed
// One that was playing well may stand still because its server hangs, or because the server's
// library locked up when it died. That is a loss, and no fault of the device.
constexpr uint32_t kPeriodsOfProof = 100;
constexpr auto kStallLimit = 2s;

void report(bool success, bool activeState, const std::string& error = "") {
    Json::Value info;
    info["success"] = success;
    info["activeState"] = activeState;
    info["error"] = error.empty() ? Json::Value() : Json::Value(error);
    postNotification({kAudioSessionActiveStateChange, "", info});
}

}  // namespace

QKAudioIO::QKAudioIO(std::shared_ptr<AudioSystem> system)
    : QKModel({{"active", false},
               {"sampleRate", 44100.0},
               {"channels", 2},
               {"allowBackgroundMode", true},
               {"allowMixWithOthers", true},
               {"preferredBufferDuration", 256 / 44100.0},
               {"fadeInTime", 1.0},
               {"fadeOutTime", 1.0},
               {"device", ""},
               {"inputDeviceType", ""},
               {"outputDeviceType", ""},
               {"blockFrames", 256}}),
      m_keeper(std::move(system)) {}

void QKAudioIO::innerSet(const std::string& key, const QKValue& from, const QKValue& to) {
    if (key == "active") to.plain().asBool() ? activate() : deactivate();
    QKModel::innerSet(key, from, to);
    if (key == "fadeInTime") m_renderer.fadeInSeconds = getFloat(key);
    if (key == "fadeOutTime") m_renderer.fadeOutSeconds = getFloat(key);
}

void QKAudioIO::fadeIn() {
    m_renderer.fadeIn();
    set("active", true);
}

void QKAudioIO::fadeOutAndStop() {
    if (!m_renderer.fadeOut()) return;
    waitForFade();
    set("active", false);
    m_renderer.stopped();
}

/// Not for a device that has stopped calling.
void QKAudioIO::waitForFade() {
    const auto limit = std::chrono::duration<float>(getFloat("fadeOutTime")) + 100ms;
    const auto start = Clock::now();
    auto lastPeriod = start;
    while (isPlaying() && m_keeper.device()->isAlive() && Clock::now() - start < limit &&
           Clock::now() - lastPeriod < 300ms &&
           m_renderer.fadeMode() != QKAudioIORenderer::Silent) {
        const uint32_t periods = m_edge.periods();
        std::this_thread::sleep_for(10ms);
        if (m_edge.periods() != periods) lastPeriod = Clock::now();
    }
    // The end of the fade is still on its way: up to two blocks, and a period of the device.
    const std::chrono::duration<double> blocks(2.0 * m_edge.blockFrames() / getInt("sampleRate"));
    const std::chrono::duration<double> period(1.0 * m_format.frames / m_format.rateHz);
    if (isPlaying()) std::this_thread::sleep_for(blocks + period);
}

void QKAudioIO::activate() {
    if (m_started) return report(true, true);
    if (AudioDevice* device = m_keeper.device()) {
        device->adapt(wish());
        return start();
    }
    m_keeper.look(wish(), kActivationAttempts, m_now);
}

void QKAudioIO::deactivate() {
    stop();
    if (m_keeper.device() && !m_keeper.device()->isServer()) m_keeper.release();
    report(true, false);
}

DeviceFormat QKAudioIO::wish() const {
    const double rate = get("sampleRate").plain().asDouble();
    const double frames = rate * get("preferredBufferDuration").plain().asDouble();
    return {static_cast<int32_t>(rate), static_cast<int32_t>(std::lround(frames))};
}

void QKAudioIO::start() {
    const auto reject = [this](const std::string& reason) {
        m_keeper.reject();
        fail(m_keeper.info().name + ": " + reason);
    };
    AudioDevice& device = *m_keeper.device();
    m_format = device.format();
    const int32_t rateHz = getInt("sampleRate");
    if (!m_edge.prepare(m_format, rateHz)) return reject("Its sample rate doesn't fit.");
    m_renderer.sampleRateHz = static_cast<float>(rateHz);
    m_renderer.startSilent();
    set("blockFrames", m_edge.blockFrames());
    m_seenPeriods = 0;
    m_lastSound.reset();
    if (const auto started = device.start(m_edge); !started) return reject(started.error());
    m_started = true;
    m_told.clear();
    debugOutput(__FILE__, __LINE__, "The sound runs on %s at %d Hz, in periods of %d frames",
                m_keeper.info().name.c_str(), m_format.rateHz, m_format.frames);
    setTrouble(m_keeper.whyNotPreferred());
    report(true, true);
}

void QKAudioIO::stop() {
    if (m_started) m_keeper.device()->stop();
    m_started = false;
    m_complaint = {};
}

void QKAudioIO::poll(Clock::time_point now) {
    m_now = now;
    if (auto found = m_keeper.takeFound()) {
        m_lastAnswer = now;
        accept(std::move(*found));
    }
    if (m_started) watch(now);
    if (m_started || !isWanted()) m_lastAnswer = now;
    if (now < m_nextLook) return;
    m_nextLook = now + kLookEvery;
    refreshDevice();
    if (m_started) {
        m_complaint = m_keeper.device()->complaint();
        const std::string notPreferred = m_keeper.whyNotPreferred();
        setTrouble(notPreferred.empty() ? m_complaint.reason : notPreferred);
        return m_keeper.lookForBetter(wish(), now);
    }
    if (!isWanted()) return;
    m_keeper.look(wish(), 1, now);
    if (now - m_lastAnswer > kAnswerLimit) fail("The sound server doesn't answer.");
}

void QKAudioIO::accept(Result<FoundDevice> found) {
    if (!isWanted() || m_keeper.wish() != wish()) {  // the next look asks for the right one
        return found ? m_keeper.discard(std::move(*found)) : void();
    }
    if (!found) return m_started ? void() : fail(found.error());
    const bool replaces = m_started;
    if (replaces) fadeOutAndStop();
    m_keeper.keep(std::move(*found));
    refreshDevice();
    if (replaces) return fadeIn();
    if (std::exchange(m_interrupted, false)) {
        trigger("interruptEnd");
        reactivateIfNeeded();
    }
    if (!m_started && getBool("active") && m_keeper.device()) start();
}

void QKAudioIO::watch(Clock::time_point now) {
    AudioDevice& device = *m_keeper.device();
    if (const uint32_t periods = m_edge.periods(); periods != m_seenPeriods) {
        if (m_seenPeriods == 0 && !device.isServer()) makeRealtime(m_edge.threadId());
        m_seenPeriods = periods;
        m_lastSound = now;
    }
    if (!m_lastSound) m_lastSound = now;
    const auto limit = m_seenPeriods < kPeriodsOfProof ? kSilenceLimit : kStallLimit;
    if (now - *m_lastSound > limit) return interrupt(now, true);
    if (!device.isAlive()) return interrupt(now, false);
    if (device.format() != m_format) restart();
}

/// A server may change its period at any time; PipeWire does when a program comes or goes.
void QKAudioIO::restart() {
    const bool wasFadingIn = m_renderer.fadeMode() == QKAudioIORenderer::FadingIn;
    m_renderer.fadeOutSeconds = QKAudioIORenderer::kShortestFadeSeconds;
    if (m_renderer.fadeOut()) waitForFade();
    m_renderer.fadeOutSeconds = getFloat("fadeOutTime");
    stop();
    wasFadingIn ? m_renderer.fadeIn() : m_renderer.stopped();
    start();
}

void QKAudioIO::interrupt(Clock::time_point now, bool isSilent) {
    stop();
    const bool neverWorked = isSilent && m_seenPeriods < kPeriodsOfProof;
    neverWorked ? m_keeper.reject() : m_keeper.lose(now);
    m_interrupted = true;
    trigger("interruptBegin");
    m_renderer.stopped();
    set("active", false);
    fail(m_keeper.info().name + (isSilent ? " brings no sound." : " is gone."));
    m_reactivate = true;
    m_nextLook = now;
}

void QKAudioIO::reactivateIfNeeded() {
    if (!m_reactivate) return;
    m_reactivate = false;
    set("preferredBufferDuration", get("preferredBufferDuration"));
    set("active", true);
}

/// Whether the window's state allows it.
bool QKAudioIO::mayPlay() const {
    return !m_background || getBool("allowBackgroundMode") || anyAudioPluginAgentConnected();
}

/// Whether to look for a device.
bool QKAudioIO::isWanted() const { return getBool("active") || (m_interrupted && mayPlay()); }

void QKAudioIO::enterBackground() {
    m_background = true;
    if (mayPlay()) return;
    fadeOutAndStop();
    m_reactivate = true;
}

void QKAudioIO::becomeActive() {
    m_background = false;
    reactivateIfNeeded();
}

void QKAudioIO::preferDevice(const std::string& id) {
    m_keeper.prefer(id);
    m_trouble.clear();
}

bool QKAudioIO::anyAudioPluginAgentConnected() const {
    return std::ranges::any_of(audioPluginAgents.toArray(), [](const QKValue& agent) {
        return agent.model()->getBool("connected");
    });
}

bool QKAudioIO::isServerSlow() const {
    if (!isPlaying() || !m_keeper.device()->isServer()) return false;
    const double seconds = static_cast<double>(m_format.frames) / m_format.rateHz;
    return seconds > 1.2 * get("preferredBufferDuration").plain().asDouble();  // 44.1 or 48 kHz
}

std::optional<bool> QKAudioIO::isRealtime() const {
    if (!isPlaying()) return {};
    return isRealtimeThread(m_edge.threadId());
}

void QKAudioIO::refreshDevice() {
    AudioDevice* device = m_keeper.device();
    const std::string id = device ? m_keeper.info().id : "";
    if (id != getStr("device")) set("device", id);
    const AudioRoute route = device ? device->route() : AudioRoute{};
    const AudioRoute before{getStr("inputDeviceType"), getStr("outputDeviceType")};
    if (route.input != before.input) set("inputDeviceType", route.input);
    if (route != before) set("outputDeviceType", route.output);  // who follows it reads both
}

/// Told once for each reason: the search goes on every second. A server that starts again is back
/// before anybody has read a word.
void QKAudioIO::fail(const std::string& reason) {
    setTrouble(reason);
    if (m_keeper.awaitsServer(m_now) || reason == m_told) return;
    m_told = reason;
    report(false, m_started, reason);
}

void QKAudioIO::setTrouble(std::string trouble) {
    if (trouble == m_trouble) return;
    m_trouble = std::move(trouble);
    debugOutput(__FILE__, __LINE__, "Trouble with the sound: %s",
                m_trouble.empty() ? "none any more" : m_trouble.c_str());
}
