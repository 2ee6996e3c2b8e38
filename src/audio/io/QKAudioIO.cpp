/*
 * Keeps the sound running by a table of states: wishes from the property kActive, the window and
 * the device become events, and go() carries out what a change of state needs. poll() does the
 * rest on the main thread: it takes what the keeper's search has found, notices a device that
 * died, stalled or changed its format, and looks around once a second. The device plays through
 * m_edge into m_renderer, and this side follows it by the counter of periods and the mode of the
 * fade.
 */
#include "audio/io/QKAudioIO.h"

#include <algorithm>
#include <cmath>
#include <thread>

#include "core/debugOutput.h"
#include "core/events/PlayerNews.h"
#include "core/events/notifications.h"

namespace {

using namespace std::chrono_literals;

constexpr int kActivationAttempts = 9;
constexpr auto kLookAtDeviceEvery = 1s;
// A device stands still because its server hangs, or because the server's library locked up when it
// died.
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
    : QKModel({{kActive, false},
               {kSampleRate, 44100.0},
               {kChannels, 2},
               {kAllowBackgroundMode, true},
               {kAllowMixWithOthers, true},
               {kPreferredBufferDuration, 256 / 44100.0},
               {kFadeInTime, 1.0},
               {kFadeOutTime, 1.0},
               {kDevice, ""},
               {kInputDeviceType, ""},
               {kOutputDeviceType, ""},
               {kBlockFrames, 256}}),
      m_keeper(std::move(system)) {}

void QKAudioIO::innerSet(const std::string& key, const QKValue& from, const QKValue& to) {
    // The value isn't stored from here: go() writes it once the state has changed, so that the
    // property follows the state. The fade times are stored first, because getFloat() reads them
    // back for the renderer.
    if (key == kActive) return go(to.plain().asBool() ? SoundEvent::Start : SoundEvent::Stop);
    QKModel::innerSet(key, from, to);
    if (key == kFadeInTime) m_renderer.fadeInSeconds = getFloat(key);
    if (key == kFadeOutTime) m_renderer.fadeOutSeconds = getFloat(key);
}

void QKAudioIO::fadeIn() {
    // Posted before the device starts, so that the first block already finds the wish.
    m_renderer.fadeIn();
    set(kActive, true);
}

void QKAudioIO::fadeOutAndStop() {
    if (!m_renderer.fadeOut()) return;
    waitForFade();
    set(kActive, false);
    m_renderer.stopped();
}

/// Not for a device that has stopped calling.
void QKAudioIO::waitForFade() {
    // With a fade of 1 s the loop ends after about 1.1 s at the latest, and sooner if 300 ms pass
    // without a new period, because only the audio thread can bring the mode to Silent.
    const auto limit = std::chrono::duration<float>(getFloat(kFadeOutTime)) + 100ms;
    const auto start = Clock::now();
    auto lastPeriod = start;
    while (m_state == SoundState::Playing && m_keeper.device()->isAlive() &&
           Clock::now() - start < limit && Clock::now() - lastPeriod < 300ms &&
           m_renderer.fadeMode() != QKAudioIORenderer::Silent) {
        const uint32_t periods = m_edge.periods();
        std::this_thread::sleep_for(10ms);
        if (m_edge.periods() != periods) lastPeriod = Clock::now();
    }
    // The end of the fade is still on its way: up to two blocks, and a period of the device.
    const std::chrono::duration<double> blocks(2.0 * m_edge.blockFrames() / getInt(kSampleRate));
    const std::chrono::duration<double> period(1.0 * m_format.frames / m_format.rateHz);
    if (isPlaying()) std::this_thread::sleep_for(blocks + period);
}

void QKAudioIO::go(SoundEvent event) {
    // The new state is in place before anything else happens, because seek() can lead back into
    // go() with Found or Lost.
    const SoundState before = std::exchange(m_state, afterEvent(m_state, event));
    if (before == SoundState::Playing && m_state != before) stopDevice();
    if (before == SoundState::Interrupted && m_state != before) trigger("interruptEnd");
    if (isActive(before) && !isActive(m_state)) {
        if (m_keeper.device() && !m_keeper.device()->isServer()) m_keeper.release();
        report(true, false);
    }
    // Straight to the base class: innerSet() of this class would lead back into go().
    QKModel::innerSet(kActive, isActive(before), isActive(m_state));
    // Nothing changes in that case, so the answer comes at once; after a real start it waits for
    // noteFirstPeriod().
    if (event == SoundEvent::Start && before == SoundState::Playing) report(true, true);
    // Lost leaves Seeking as it is without a search from here; poll() goes on with it at its own
    // pace.
    const bool isWish = event == SoundEvent::Start || event == SoundEvent::Show;
    if (isWish && m_state == SoundState::Seeking) seek();
}

void QKAudioIO::seek() {
    // The result comes later, through takeFound() in poll(). A device that is still open only
    // adapts to the wish and starts at once.
    if (!m_keeper.device()) return m_keeper.look(wish(), kActivationAttempts, m_now);
    m_keeper.device()->adapt(wish());
    startDevice();
}

DeviceFormat QKAudioIO::wish() const {
    const double rate = get(kSampleRate).plain().asDouble();
    const double frames = rate * get(kPreferredBufferDuration).plain().asDouble();
    // Rounded, since 44100 times 256 / 44100.0 may come out a hair below 256, which a plain cast
    // would cut to 255.
    return {static_cast<int32_t>(rate), static_cast<int32_t>(std::lround(frames))};
}

void QKAudioIO::startDevice() {
    AudioDevice& device = *m_keeper.device();
    m_format = device.format();
    const int32_t rateHz = getInt(kSampleRate);
    const bool fits = m_edge.prepare(m_format, rateHz);
    m_renderer.sampleRateHz = static_cast<float>(rateHz);
    m_renderer.startSilent();
    set(kBlockFrames, m_edge.blockFrames());
    if (fits) {
        // Found turns Seeking or Interrupted into Playing and changes nothing in a restart.
        // isPlaying() stays false until watch() sees the first period.
        device.start(m_edge);
        return go(SoundEvent::Found);
    }
    m_keeper.release();
    go(SoundEvent::Lost);
    fail(m_keeper.info().name + ": Its sample rate doesn't fit.");
}

void QKAudioIO::stopDevice() {
    if (m_keeper.device()) m_keeper.device()->stop();
    m_seenPeriods = 0;
    m_lastSound.reset();
    m_complaint = {};
    m_trouble.clear();
}

/// Only now is there sound, whatever the device has promised.
void QKAudioIO::noteFirstPeriod() {
    m_told.clear();
    debugOutput(__FILE__, __LINE__, "The sound runs on %s at %d Hz, in periods of %d frames",
                m_keeper.info().name.c_str(), m_format.rateHz, m_format.frames);
    // Later ones are only in the sign: the desktop takes a new card for itself at first.
    const std::string reason = m_keeper.whyNoInterface(m_now);
    if (std::exchange(m_noInterface, reason) != reason) tellPlayer(reason);
    report(true, true);
    m_nextLook = m_now;  // whether a better one is to be had
}

void QKAudioIO::poll(Clock::time_point now) {
    m_now = now;
    m_keeper.noteRecording(isRecording());
    if (auto found = m_keeper.takeFound()) accept(std::move(*found));
    // Also while it is silent: another program may want its sound.
    if (m_keeper.device() && !m_keeper.device()->isAlive()) lose(" is gone.");
    if (m_keeper.device() && m_keeper.device()->hasNewRoute()) refreshDevice();  // it may howl
    if (m_state == SoundState::Playing) watch();
    // What stands above runs at every call, what follows once a second, or at once where a step
    // has set m_nextLook to now.
    if (now < m_nextLook) return;
    m_nextLook = now + kLookAtDeviceEvery;
    refreshDevice();
    if (m_state == SoundState::Playing) return isPlaying() ? lookForBetter() : void();
    if (isWanted()) m_keeper.look(wish(), 1, now);
    if (m_state == SoundState::Resting) m_keeper.lookForPorts(wish());
}

void QKAudioIO::accept(Result<FoundDevice> found) {
    // A search takes time, so its answer may be out of date: if the buffer duration was changed
    // meanwhile, the wishes differ and the device is discarded. A server is also welcome in
    // Resting, for the sake of other programs.
    const bool replaces = m_state == SoundState::Playing;
    const bool isForOthers = m_state == SoundState::Resting && found && found->device->isServer();
    const bool mayPlay = !replaces || !found || m_keeper.mayTakeOver(found->info);
    if (!(isWanted() || isForOthers) || m_keeper.wish() != wish() || !mayPlay) {
        return found ? m_keeper.discard(std::move(*found)) : void();
    }
    if (!found) return replaces ? void() : fail(found.error());
    if (replaces) fadeOutAndStop();
    m_keeper.keep(std::move(*found));
    refreshDevice();
    if (isForOthers) return;  // silent, until one is wired to it
    // The fade-out has left the state at Off, so fadeIn() goes by way of Start and seek() to the
    // new device; from Seeking or Interrupted it starts directly.
    replaces ? fadeIn() : startDevice();
}

void QKAudioIO::watch() {
    if (const uint32_t periods = m_edge.periods(); periods != m_seenPeriods) {
        if (m_seenPeriods == 0) noteFirstPeriod();
        m_seenPeriods = periods;
        m_lastSound = m_now;
    }
    if (isPlaying()) m_priority.keep(m_edge.threadId(), !m_keeper.device()->isServer(), m_now);
    // The clock starts with the first look after a start. If that is at 10.0 s and no period
    // comes, the device is lost at the first poll after 12.0 s; while a card is awaited, the clock
    // keeps starting anew.
    if (!m_lastSound || m_keeper.news().awaitsCard) m_lastSound = m_now;
    if (m_now - *m_lastSound > kStallLimit) return lose(" brings no sound.");
    if (m_keeper.device()->format() != m_format && !mayKeepBlocks()) restart();
}

/// Longer periods are played in the same blocks while a take runs, which a restart would interrupt:
/// they cost more work, but fit. PipeWire has such periods for a moment when its card changes.
bool QKAudioIO::mayKeepBlocks() const {
    // From 256 frames to 1024 at the same 48000 Hz the blocks stay; 128 frames or 44100 Hz mean a
    // restart even during a take.
    const DeviceFormat now = m_keeper.device()->format();
    return (isRecording() || isNeededByOthers()) && now.rateHz == m_format.rateHz &&
           now.frames > m_format.frames;
}

void QKAudioIO::lookForBetter() {
    m_complaint = m_keeper.news().complaint;
    const std::string notPreferred = m_keeper.whyNotPreferred();
    setTrouble(!notPreferred.empty()         ? notPreferred
               : !m_complaint.reason.empty() ? m_complaint.reason
                                             : m_keeper.whyNoServer());
    m_noInterface = notPreferred.empty() ? m_keeper.whyNoInterface(m_now) : notPreferred;
    const bool mustLetGo = m_keeper.lookForBetter(wish(), m_now);
    if (!mustLetGo) return;
    // Released between the fades, so that the Start in fadeIn() finds no device and searches anew.
    fadeOutAndStop();
    m_keeper.release();
    fadeIn();
}

/// A server may change its period at any time; PipeWire does when a program comes or goes.
void QKAudioIO::restart() {
    const bool wasFadingIn = m_renderer.fadeMode() == QKAudioIORenderer::FadingIn;
    // The renderer gets 5 ms for this one fade; the property keeps its value, from which the time
    // is restored after the wait.
    m_renderer.fadeOutSeconds = QKAudioIORenderer::kShortestFadeSeconds;
    if (m_renderer.fadeOut()) waitForFade();
    m_renderer.fadeOutSeconds = getFloat(kFadeOutTime);
    // Not through go(): the state stays Playing, so nobody is told of a stop.
    stopDevice();
    wasFadingIn ? m_renderer.fadeIn() : m_renderer.stopped();
    startDevice();
}

void QKAudioIO::lose(const char* how) {
    const bool wasPlaying = m_state == SoundState::Playing;
    // Before stopDevice(), which clears m_lastSound.
    m_keeper.lose(m_lastSound.value_or(m_now));
    stopDevice();
    if (!wasPlaying) return;
    trigger("interruptBegin");
    m_renderer.stopped();
    go(SoundEvent::Lost);
    setTrouble(m_keeper.info().name + how);
    // poll() compares the time only after the steps that can lose a device, so the search begins
    // in the same pass.
    m_nextLook = m_now;
}

/// Whether to look for a device.
bool QKAudioIO::isWanted() const { return isActive(m_state) || m_state == SoundState::Interrupted; }

void QKAudioIO::enterBackground() {
    m_isInBackground = true;
    if (getBool(kAllowBackgroundMode) || isNeededByOthers()) return;
    fadeOutAndStop();
    // Turns the Off that the fade-out left into Resting, from which Show seeks a device again.
    go(SoundEvent::Hide);
}

void QKAudioIO::becomeActive() {
    m_isInBackground = false;
    go(SoundEvent::Show);
}

void QKAudioIO::preferDevice(const std::string& id) { m_keeper.prefer(id); }

bool QKAudioIO::anyAudioPluginAgentHeard() const {
    return std::ranges::any_of(audioPluginAgents.toArray(), [](const QKValue& agent) {
        return agent.model()->getBool(QKAudioIOPluginAgent::kIsHeard);
    });
}

double QKAudioIO::delaySeconds() const {
    if (!isPlaying()) return 0.0;
    return 1.0 * m_keeper.device()->delayFrames() / m_format.rateHz + m_edge.delaySeconds();
}

bool QKAudioIO::isServersPeriod() const {
    if (!isPlaying() || !m_keeper.device()->isServer()) return false;
    if (m_keeper.news().hasFixedPeriod) return true;
    // A wish of 256 frames at 44100 Hz is 5.8 ms, so the limit is 7.0 ms: the same frames at 48000
    // Hz take 5.3 ms and pass, 512 take 10.7 ms and count as the server's own.
    const double seconds = static_cast<double>(m_format.frames) / m_format.rateHz;
    return seconds > 1.2 * get(kPreferredBufferDuration).plain().asDouble();  // 44.1 or 48 kHz
}

std::string QKAudioIO::deviceToKeep() const {
    return m_keeper.device() && m_keeper.news().waitingCard.empty() ? m_keeper.info().name : "";
}

std::optional<bool> QKAudioIO::isRealtime() const {
    if (!isPlaying()) return {};
    return isRealtimeThread(m_edge.threadId());
}

void QKAudioIO::refreshDevice() {
    AudioDevice* device = m_keeper.device();
    const std::string id = device ? m_keeper.info().id : "";
    if (id != getStr(kDevice)) set(kDevice, id);
    const AudioRoute now = device ? device->route() : AudioRoute{};
    // Read before the first set() of a type, since route() is made of these two properties. A new
    // input alone also sets the output type.
    const AudioRoute before = route();
    if (now.input != before.input) set(kInputDeviceType, now.input);
    if (now != before) set(kOutputDeviceType, now.output);  // who follows it reads both
}

/// Told once for each reason: the search goes on every second. What comes back by itself is there
/// before anybody has read a word.
void QKAudioIO::fail(const std::string& reason) {
    setTrouble(reason);
    if (m_keeper.awaitsLost(m_now) || reason == m_told) return;
    m_told = reason;
    report(false, m_state == SoundState::Playing, reason);
}

void QKAudioIO::setTrouble(std::string trouble) {
    if (trouble == m_trouble) return;
    m_trouble = std::move(trouble);
    debugOutput(__FILE__, __LINE__, "Trouble with the sound: %s",
                m_trouble.empty() ? "none any more" : m_trouble.c_str());
}
