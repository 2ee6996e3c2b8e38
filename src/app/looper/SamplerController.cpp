/*
 * Turns presses from screens and named events into calls on the transport, and the transport's
 * callbacks into signals. Each press goes through press(), which also reports it to the usage
 * service. A change of status sets the timer, emits changed() and tells the event manager; while
 * the looper isn't idle, each tick polls it and emits moved(). Levels and modes live in settings
 * whose keys start with "Sampler"; an observer passes the modes on to the transport.
 */
#include "app/looper/SamplerController.h"

#include <algorithm>
#include <cmath>

#include "app/PracticeTools.h"
#include "app/services/OutsideServices.h"
#include "app/valueLabel.h"
#include "app/withUnits.h"
#include "core/events/EventManager.h"
#include "dsp/math/gain.h"

using enum SamplerStatus;

namespace {

constexpr int kPollMs = 16;
constexpr int kPollWithoutRateMs = 250;
constexpr char kTrackLevel[] = "SamplerTrackLevel";
constexpr char kGuitarLevel[] = "SamplerGuitarLevel";
constexpr float kStoredOffset = 2.0f;  // so that a stored 0 means "never set"

constexpr char kUndo[] = "Sampler.Undo";
// An event counts as on in either of the two statuses, so a switch stays lit while the looper is
// still stopping or waiting to begin.
struct Toggle {
    const char* event;
    void (SamplerController::*press)();
    SamplerStatus on, alsoOn;
};
constexpr Toggle kToggles[] = {
    {"Sampler.ToggleRecord", &SamplerController::record, Armed, Recording},
    {"Sampler.TogglePlay", &SamplerController::play, Playing, StoppingPlayback},
    {"Sampler.ToggleDub", &SamplerController::overdub, Overdubbing, StoppingOverdub},
};

/// What the usage reports call a press, by what it has done. Null if that was nothing.
const char* usageOf(void (SamplerTransport::*button)(), SamplerStatus before, bool isIdleNow) {
    using T = SamplerTransport;
    // The order of the tests decides. Dub is ruled out for an empty looper, so an overdub press
    // that starts one falls through to the end and counts as "Record". Pressing Record while a
    // loop plays gives null.
    if (button == &T::stop) return "Stop";
    if (button == &T::undo) return "Undo";
    if (button == &T::overdub && before != Empty) return "Dub";
    if (before == Armed || before == Recording) return "Stop";
    if (before == Playing || before == Overdubbing) return button == &T::play ? "Stop" : nullptr;
    if (isIdleNow || (before != Empty && before != Stopped)) return nullptr;
    return button == &T::play ? "Play" : "Record";
}

float storedLevel(const char* key) {
    if (settingOf(key, 0.0f) == 0.0f) AppPreference::setFloatValue(0.5f + kStoredOffset, key);
    return std::clamp(settingOf(key, 0.0f) - kStoredOffset, 0.0f, 1.0f);
}

}  // namespace

SamplerController::SamplerController(CSamplerModel& model, const AppParts& app)
    : m_app(app), m_looper(model, app.practice.metronome) {
    model.trackLevel = storedLevel(kTrackLevel);
    model.guitarLevel = storedLevel(kGuitarLevel);
    connect(&m_timer, &QTimer::timeout, this, [this] {
        m_looper.poll();
        m_looper.watchBlocks();
        emit moved();
    });
    connect(&m_files, &SamplerFiles::changed, this, &SamplerController::changed);
    // The position properties notify through moved() alone. Without this link they would stay
    // stale after a change that leaves the timer stopped.
    connect(this, &SamplerController::changed, this, &SamplerController::moved);
    m_registrations.push_back(m_looper.statusChanged.add([this] { followStatus(); }));
    m_registrations.push_back(m_looper.failed.add(
        [this](const auto& reason) { emit failed(QString::fromStdString(reason)); }));
    m_registrations.push_back(app.stopped.add([this] { m_looper.finish(); }));
    m_registrations.push_back(AppPreference::addObserver([this](const std::string& key) {
        if (key.starts_with("Sampler")) followSettings();
    }));
    addEvents();
    // The observers only hear of later changes, so the present settings and status are taken over
    // once by hand.
    followSettings();
    followStatus();
}

SamplerController::~SamplerController() {
    // The callbacks go first, so that finish() can't reach this object through them while it is
    // being destroyed. The event handlers hold `this` as well and are removed by name.
    m_registrations.clear();
    m_looper.finish();
    for (const Toggle& toggle : kToggles) {
        EventManager::sharedInstance().removeEventHandler(toggle.event);
    }
    EventManager::sharedInstance().removeEventHandler(kUndo);
}

void SamplerController::addEvents() {
    EventManager& events = EventManager::sharedInstance();
    for (const Toggle& toggle : kToggles) {
        // `toggle` is captured by reference, which holds because kToggles lives as long as the
        // program.
        events.addEventHandler(
            [this, &toggle](const auto&, const auto&) { (this->*toggle.press)(); },
            [this, &toggle](const auto&) {
                return is({toggle.on, toggle.alsoOn});
            },
            toggle.event);
    }
    events.addEventHandler([this](const auto&, const auto&) { undo(); }, {}, kUndo);
}

void SamplerController::followSettings() {
    m_looper.startMode = SamplerStartMode(settingOf<int>("SamplerStartMode"));
    m_looper.lengthMode = SamplerLengthMode(settingOf<int>("SamplerLengthMode"));
    emit changed();
}

void SamplerController::followStatus() {
    // An idle looper needs no ticks. With NoBuffers, four a second will do; otherwise 16 ms gives
    // about 62.
    isIdle() ? m_timer.stop() : m_timer.start(is({NoBuffers}) ? kPollWithoutRateMs : kPollMs);
    emit changed();
    for (const Toggle& toggle : kToggles) {
        EventManager::sharedInstance().notifyStateChanged(toggle.event);
    }
}

void SamplerController::press(void (SamplerTransport::*button)()) {
    // A press during work on the files is dropped, since that work may be reading or replacing the
    // loop.
    if (m_files.isBusy()) return;
    // The timer's last poll may lie a tick back. Polling here makes `before` the status that the
    // press really meets, on which the usage name depends.
    m_looper.poll();
    const SamplerStatus before = m_looper.status();
    (m_looper.*button)();
    if (const char* const event = usageOf(button, before, isIdle())) log(event);
}

bool SamplerController::is(std::initializer_list<SamplerStatus> any) const {
    return std::ranges::count(any, m_looper.status()) > 0;
}

bool SamplerController::isRecording() const { return is({Armed, Recording, FinishingRecording}); }

// While recording without a fixed length, the ring grows with the current bar. A bar of 0 still
// gives 1, so the ring is never without a bar.
int SamplerController::bars() const {
    if (!isRecording()) return hasTake() ? m_looper.takeBars() : barsToRecord();
    return endsAfterBars() ? barsToRecord() : std::max(1, bar());
}

QString SamplerController::startText() const {
    switch (m_looper.startMode) {
        case SamplerStartMode::Auto: return "Starts when you play firmly";
        case SamplerStartMode::Manual: return "Starts at once";
        case SamplerStartMode::CountIn: return "Starts after four beats";
    }
    return {};
}

// Takes a level, not a gain. A gain of 0.5 shows as -6.0 dB; below 0.001, which is -60 dB, it
// shows "Off".
QString SamplerController::levelText(float level) {
    const float gain = CSamplerModel::gainOf(level);
    return gain < 0.001f ? "Off" : withUnits(QString::number(gainToDb(gain), 'f', 1) + "dB");
}

void SamplerController::stepBars(int by) {
    m_looper.setBarsToRecord(barsToRecord() + by);
    emit changed();
}

void SamplerController::setLoopLevel(qreal level) {
    setLevel(m_looper.model.trackLevel, kTrackLevel, "Loop level", level);
    log("AdjustLoop");
}

void SamplerController::setGuitarLevel(qreal level) {
    setLevel(m_looper.model.guitarLevel, kGuitarLevel, "Guitar level", level);
    log("AdjustInst");
}

void SamplerController::setLevel(std::atomic<float>& gain, const char* key, const QString& label,
                                 qreal level) {
    // clamp() would let a NaN through, and it would then reach both the model and the settings.
    if (!std::isfinite(level)) return;
    // Despite its name, `gain` holds the level from 0 to 1. It is stored with the offset, so 0.25
    // becomes 2.25, which storedLevel() takes off again at the next start.
    gain = static_cast<float>(std::clamp(level, 0.0, 1.0));
    AppPreference::setFloatValue(gain + kStoredOffset, key);
    updateValueLabel(label, levelText(gain));
    emit changed();
}

void SamplerController::log(const QString& event) {
    m_app.usage.logEvent("Sampler_" + event.toStdString(), {}, "Sampler");
}
