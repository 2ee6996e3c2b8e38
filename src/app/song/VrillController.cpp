/*
 * Turns screen calls and named events into calls on the model, and the model's news into signals.
 * When the model starts, stops or loads, followState() emits the signals and starts a timer if
 * needed; poll() then drives the model and the position until it rests. Knobs set the model
 * themselves and are watched here for the label, the log and the refresh notice. The listeners and
 * event handlers hold pointers to this object, which is why the destructor takes them back.
 */
#include "app/song/VrillController.h"

#include <algorithm>

#include "app/LaunchUrls.h"
#include "app/services/OutsideServices.h"
#include "app/valueLabel.h"
#include "core/events/EventManager.h"
#include "core/events/notifications.h"
#include "core/text/numbers.h"
#include "media/timeText.h"

namespace {

constexpr char kTogglePlay[] = "VrillPlayer.TogglePlay";
constexpr int kPollSongMs = 20;
// At 20 ms a poll, five polls make a new position every 100 ms.
constexpr unsigned kPollsPerPosition = 5;
constexpr double kFootStep = 0.1;

}  // namespace

VrillController::VrillController(CVrillModel& model, AnalyticsService& usage)
    : model(model), m_usage(usage) {
    model.addObserver(this);
    model.AddActiveStatusListener([this] { followState(); }, this);
    connect(&m_timer, &QTimer::timeout, this, &VrillController::poll);
    connect(&m_loader, &SongLoader::loaded, this, [this] { log("LoadSong"); });
    connect(&m_loader, &SongLoader::imported, this, [this] { emit noted("Done", ""); });
    for (SongKnob* knob : {&m_speed, &m_pitch, &m_volume}) {
        connect(knob, &SongKnob::turned, this, [this, knob] { tellOfTurn(*knob); });
    }
    m_refusals = observeNotification(kFileRefused, [this](const Notification& news) {
        emit noted("Not opened", QString::fromStdString(news.info["text"].asString()));
    });
    addEvents();
    // Last, when listeners and events are in place to follow the load.
    m_loader.loadInitSong();
}

VrillController::~VrillController() {
    for (const std::string& event : m_events) {
        EventManager::sharedInstance().removeEventHandler(event);
    }
    model.RemoveActiveStatusListeners(this);
    model.removeObserver(this);
}

void VrillController::addEvents() {
    const auto add = [this](const std::string& event, auto handler, EventManager::Getter getter) {
        EventManager::sharedInstance().addEventHandler(
            [handler](const auto&, const auto&) { handler(); }, std::move(getter), event);
        // The destructor removes the handlers by these names.
        m_events.push_back(event);
    };
    add(
        kTogglePlay, [this] { hasSong() ? playOrStop() : emit noted("Song not loaded yet", ""); },
        [this](const auto&) { return isPlaying(); });
    for (SongKnob* knob : {&m_speed, &m_pitch, &m_volume}) {
        const std::string name = "VrillPlayer." + knob->label().toStdString();
        // turnTo() keeps the value in range: from 0.95, a step of 0.1 ends at 1.
        add(name + '+', [knob] { knob->turnTo(knob->value() + kFootStep); }, {});
        add(name + '-', [knob] { knob->turnTo(knob->value() - kFootStep); }, {});
    }
}

void VrillController::playOrStop() {
    if (!hasSong()) return;
    isPlaying() ? model.pause() : model.play();
    // Asks again after the call, so the log names the new state.
    log(isPlaying() ? "PlaySong" : "StopSong");
    postNotification({kRefreshVrillStatus, "", {}});
}

void VrillController::seek(qreal position) {
    model.setPosition(toInt(position * model.getSongLength()));
    // Needed at once, since a paused song has no timer to emit it.
    emit positionChanged();
}

void VrillController::toggleLoop() {
    if (!hasSong()) return;
    const SongLoop loop = model.getLoop();
    model.setLoop(!loop.isOn, loop.start, loop.end);
    log("SetLoop");
}

void VrillController::toggleLoopFrom() {
    if (!hasSong()) return;
    m_hasLoopFrom = !m_hasLoopFrom;
    // Without the flag the loop begins at 0 again; whether it is on stays as it was.
    model.setLoop(isLooping(), m_hasLoopFrom ? model.getPosition() : 0, model.getLoop().end);
}

void VrillController::toggleLoopTo() {
    if (!hasSong()) return;
    m_hasLoopTo = !m_hasLoopTo;
    // Without the flag the loop ends where the song does.
    const int end = m_hasLoopTo ? model.getPosition() : model.getSongLength();
    model.setLoop(isLooping(), model.getLoop().start, end);
}

void VrillController::tellOfTurn(const SongKnob& knob) {
    updateValueLabel(knob.label(), knob.text());
    if (knob.kind != SongKnob::Pitch) postNotification({kRefreshVrillStatus, "", {}});
    log("Adjust" + knob.label().toStdString());
}

void VrillController::OnKnobsChanged() {
    for (SongKnob* knob : {&m_speed, &m_pitch, &m_volume}) emit knob->changed();
}

/// Whoever started, stopped or loaded it: every load deactivates the model first.
void VrillController::followState() {
    if (!hasSong()) m_hasLoopFrom = m_hasLoopTo = false;
    // Only started here; poll() stops it.
    if (isPlaying() || model.isLoading()) m_timer.start(kPollSongMs);
    emit changed();
    emit positionChanged();
    EventManager::sharedInstance().notifyStateChanged(kTogglePlay, {}, isPlaying());
}

void VrillController::poll() {
    model.poll();
    // Asked after model.poll(), so that a change made by it counts at once. The last poll emits
    // whatever the count is, so the position shown is the final one.
    const bool rests = !isPlaying() && !model.isLoading();
    if (rests) m_timer.stop();
    if (rests || ++m_polls % kPollsPerPosition == 0) emit positionChanged();
}

void VrillController::log(const std::string& event) {
    m_usage.logEvent("VrillPlayer_" + event, {}, "VrillPlayer");
}

qreal VrillController::placeOf(int frame) const {
    // A length of 0 gives 0 instead of a division by zero.
    return model.getSongLength() > 0 ? static_cast<qreal>(frame) / model.getSongLength() : 0.0;
}

QString VrillController::timeOf(int frames) const {
    // Cut to whole seconds: 100000 frames at 44100 Hz show as 2.
    const int seconds = hasSong() ? frames / model.songSampleRate() : 0;
    return QString::fromStdString(qk_stringWithSeconds(seconds));
}
