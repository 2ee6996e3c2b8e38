/*
 * Runs the sound as a state machine on the main thread. Setting "active" starts an open device at
 * once or begins a background search, whose result a later Poll hands to accept, which swaps
 * devices and starts the new one. While sound runs, Poll also watches the count of periods; a
 * device that dies or falls silent goes through interrupt, and the search then repeats until
 * accept can bring the sound back. m_started, m_interrupted and m_reactivate carry this state
 * between calls, so nothing recovers unless Poll keeps being called.
 */
#include "audio/QKAudioIO.h"

#include <algorithm>
#include <cmath>
#include <thread>

#include "audio/realtimePriority.h"
#include "core/notifications.h"

namespace {

using namespace std::chrono_literals;

constexpr int kActivationAttempts = 9;
constexpr auto kLookEvery = 1s;       // for a device, while there is none
constexpr auto kSilenceLimit = 3s;    // a device that is longer without a period has failed
constexpr auto kServerReturns = 10s;  // a sound card taken earlier would keep the server from it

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
               {"inputDeviceType", ""},
               {"outputDeviceType", ""},
               {"blockFrames", 256},
               {"device", ""}}),
      m_system(std::move(system)),
      m_search(m_system) {}

QKAudioIO::~QKAudioIO() {
    stop();
    m_search.finish();
}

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

// The wait lasts "fadeOutTime" plus 100 ms, so 1.1 s by default, and blocks the caller. It ends
// early when the device is dead or has brought no period, since the fade can't advance then.
void QKAudioIO::fadeOutAndStop() {
    if (!m_renderer.fadeOut()) return;
    const auto limit = std::chrono::duration<float>(getFloat("fadeOutTime")) + 100ms;
    const auto start = Clock::now();
    while (isPlaying() && m_device->isAlive() && Clock::now() - start < limit &&
           m_renderer.fadeMode() != QKAudioIORenderer::Silent) {
        std::this_thread::sleep_for(10ms);
    }
    set("active", false);
    m_renderer.stopped();
}

void QKAudioIO::activate() {
    if (m_started) return report(true, true, "");
    if (m_device) return start();
    look(kActivationAttempts);
}

// A server stays open, so the next activate can start it without a search; a card is closed for
// other programs to use.
void QKAudioIO::deactivate() {
    stop();
    if (m_device && !m_device->isServer()) release();
    report(true, false, "");
}

// A running search isn't restarted for a new wish: accept compares m_searched with the current
// order and searches again if they differ.
void QKAudioIO::look(int attempts) {
    if (m_search.isRunning()) return;
    m_known = m_system->list();
    m_searched = {m_preferred, wish()};
    m_search.begin(candidates(), m_searched.wish, attempts);
}

DeviceFormat QKAudioIO::wish() const {
    const double rate = get("sampleRate").plain().asDouble();
    // Rounded, because a product that lands just below a whole number would lose a frame if cut
    // off. At 48000 Hz the default duration gives 278.6, so 279 frames.
    const double frames = rate * get("preferredBufferDuration").plain().asDouble();
    return {static_cast<int32_t>(rate), static_cast<int32_t>(std::lround(frames))};
}

/// What the player wants stands first.
std::vector<DeviceInfo> QKAudioIO::candidates() const {
    std::vector<DeviceInfo> all = m_known;
    // After a server has gone, only that server may be opened until m_serverReturns; the list may
    // well be empty meanwhile.
    if (m_interrupted && Clock::now() < m_serverReturns) {
        std::erase_if(all, [&](const DeviceInfo& one) { return one.id != m_info.id; });
        return all;
    }
    std::ranges::stable_partition(all,
                                  [&](const DeviceInfo& one) { return one.id == m_preferred; });
    // The later partition wins: a silent device goes last even if it is the preferred one. With A,
    // B, C and C both preferred and silent, the first step gives C, A, B and this one A, B, C.
    std::ranges::stable_partition(all, [&](const DeviceInfo& one) { return one.id != m_silent; });
    return all;
}

void QKAudioIO::accept(Result<FoundDevice> found) {
    if (m_searched != Order{m_preferred, wish()}) return look(kActivationAttempts);
    if (!found) return fail(found.error());
    const bool wasPlaying = m_started;
    if (wasPlaying) fadeOutAndStop();
    // Must come before m_device is replaced, so that the old device has stopped using m_edge.
    // m_info changes next, because whyNotPreferred compares the new id with the preferred one.
    release();
    m_device = std::move(found->device);
    m_info = found->info;
    m_trouble = whyNotPreferred(found->refusals);
    set("device", m_info.id);
    refreshRoute();
    if (m_interrupted) {
        m_interrupted = false;
        trigger("interruptEnd");
        reactivateIfNeeded();
    }
    if (wasPlaying) return fadeIn();
    if (getBool("active") && !m_started) return start();
    if (!m_started && !m_device->isServer()) release();  // nobody wants sound any more
}

std::string QKAudioIO::whyNotPreferred(const std::string& refusals) const {
    if (m_preferred.empty() || m_info.id == m_preferred) return "";
    if (m_preferred == m_silent) return m_trouble;
    return refusals.empty() ? "The chosen sound card isn't there." : refusals;
}

void QKAudioIO::start() {
    const int32_t rate = getInt("sampleRate");
    m_format = m_device->format();
    if (!m_edge.prepare(m_format, rate)) {
        release();
        return fail(m_info.name + " runs at a sample rate that doesn't fit.");
    }
    m_renderer.sampleRateHz = static_cast<float>(rate);
    set("blockFrames", m_edge.blockFrames());
    // Zero makes watch treat the next period as the first and ask for priority; the fresh time
    // gives the device the full kSilenceLimit to begin.
    m_seenPeriods = 0;
    m_lastSound = Clock::now();
    if (const auto started = m_device->start(m_edge); !started) {
        release();
        return fail(m_info.name + ": " + started.error());
    }
    m_started = true;
    report(true, true, "");
}

void QKAudioIO::stop() {
    if (m_started) m_device->stop();
    m_started = false;
}

// Leaves m_info as it is: start still names the device in its error after this call, and
// candidates needs the id of a server that has gone.
void QKAudioIO::release() {
    if (!m_device) return;
    stop();
    m_device.reset();
    set("device", "");
}

void QKAudioIO::fail(const std::string& reason) {
    // The search repeats every second while sound is wanted, so the same reason is posted once
    // only. During an interruption m_trouble changes, but nothing is posted.
    const bool news = reason != m_trouble;
    m_trouble = reason;
    if (news && !m_interrupted) report(false, m_started, reason);
}

// The order matters: interrupt sets m_nextLook to `now`, so a device lost in watch is searched for
// in this same call.
void QKAudioIO::Poll(Clock::time_point now) {
    if (auto found = m_search.take()) accept(std::move(*found));
    if (m_started) watch(now);
    if (now < m_nextLook) return;
    m_nextLook = now + kLookEvery;
    if (m_device) refreshRoute();
    const bool wanted = getBool("active") || m_interrupted;
    if (wanted && (!m_device || hasBetterDevice())) look(1);
}

/// Only one that wasn't there before: what refused to open isn't asked again and again.
bool QKAudioIO::hasBetterDevice() {
    const std::vector<DeviceInfo> before = std::exchange(m_known, m_system->list());
    for (const DeviceInfo& one : candidates()) {
        // Candidates are sorted, so whatever follows the open device is no better. With B open and
        // A, B known before, a list of C, A, B gives true, but A, B gives false.
        if (one.id == m_info.id) return false;
        if (std::ranges::none_of(before, [&](const auto& old) { return old.id == one.id; })) {
            return true;
        }
    }
    return false;
}

void QKAudioIO::watch(Clock::time_point now) {
    // Tested for inequality, so a counter that wraps round still counts as sound.
    if (const uint32_t periods = m_edge.periods(); periods != m_seenPeriods) {
        if (m_seenPeriods == 0) askForPriority();
        m_seenPeriods = periods;
        m_lastSound = now;
    }
    if (m_device->format() != m_format) {  // a server may change it at any time
        // m_edge was prepared for the old format, so it has to be stopped and prepared anew.
        stop();
        return start();
    }
    const bool silent = now - m_lastSound > kSilenceLimit;
    if (!silent && m_device->isAlive()) return;
    // Set before interrupt, which reads it to choose the message and the wait. A device that has
    // merely gone leaves it empty and keeps its rank when it returns.
    m_silent = silent ? m_info.id : "";
    interrupt(now);
}

void QKAudioIO::askForPriority() {
    const int32_t thread = m_edge.threadId();
    m_realtime = isRealtimeThread(thread) || (!m_device->isServer() && makeRealtime(thread));
}

// Everything asked of m_device comes before release. "active" turns false here, so m_interrupted
// keeps Poll searching and m_reactivate lets accept turn it on again.
void QKAudioIO::interrupt(Clock::time_point now) {
    m_interrupted = true;
    m_serverReturns = m_device->isServer() && m_silent.empty() ? now + kServerReturns : now;
    m_trouble = m_info.name + (m_silent.empty() ? " is gone." : " brings no sound.");
    release();
    trigger("interruptBegin");
    m_renderer.interrupted();
    set("active", false);
    refreshRoute();
    m_reactivate = true;
    m_nextLook = now;
}

void QKAudioIO::reactivateIfNeeded() {
    if (!m_reactivate) return;
    set("preferredBufferDuration", get("preferredBufferDuration"));
    set("active", true);
    m_reactivate = false;
}

void QKAudioIO::enterBackground() {
    m_background = true;
    // Leaves before m_reactivate is set: sound that goes on needs no restart in becomeActive.
    if (getBool("allowBackgroundMode") || anyAudioPluginAgentConnected()) return;
    fadeOutAndStop();
    m_reactivate = true;
}

void QKAudioIO::becomeActive() {
    m_background = false;
    reactivateIfNeeded();
}

void QKAudioIO::preferDevice(const std::string& id) {
    // Cleared even for the same id, so choosing a silent device again gives it another chance.
    m_silent.clear();
    if (id == m_preferred) return;
    m_preferred = id;
    release();
}

bool QKAudioIO::anyAudioPluginAgentConnected() const {
    return std::ranges::any_of(audioPluginAgents.toArray(), [](const QKValue& agent) {
        return agent.model()->getBool("connected");
    });
}

std::optional<bool> QKAudioIO::isRealtime() const {
    // m_realtime may still hold the answer from an earlier run until the first period arrives.
    if (!isPlaying()) return {};
    return m_realtime;
}

void QKAudioIO::refreshRoute() {
    const AudioRoute route = m_device ? m_device->route() : AudioRoute{};
    // Both values are read before either is set. If only the input changes, "outputDeviceType" is
    // still set, after the input, to its old value.
    const AudioRoute before{getStr("inputDeviceType"), getStr("outputDeviceType")};
    if (route.input != before.input) set("inputDeviceType", route.input);
    if (route != before) set("outputDeviceType", route.output);  // those who follow it read both
}

// A failure can come with activeState true: a search for a better device failed while the present
// one plays on. An empty error is posted as JSON null.
void QKAudioIO::report(bool success, bool activeState, const std::string& error) {
    Json::Value info;
    info["success"] = success;
    info["activeState"] = activeState;
    info["error"] = error.empty() ? Json::Value() : Json::Value(error);
    postNotification({kAudioSessionActiveStateChange, "", info});
}
