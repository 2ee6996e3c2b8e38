#include "screens/metronome/ToolbarMetronomeController.h"

#include "core/EventManager.h"

namespace {

constexpr char kToggle[] = "Metronome.Toggle";
constexpr char kTapTempo[] = "Metronome.TapTempo";

}  // namespace

ToolbarMetronomeController::ToolbarMetronomeController(QObject* parent) : QObject(parent) {
    EventManager& events = EventManager::sharedInstance();
    events.addEventHandler([this](const auto&, const auto&) { toggle(); },
                           [this](const auto&) { return isOn(); }, kToggle);
    events.addEventHandler([this](const auto&, const auto&) { tap(); }, {}, kTapTempo);
    m_metronome.addObserver(this);
}

ToolbarMetronomeController::~ToolbarMetronomeController() {
    m_metronome.removeObserver(this);
    for (const char* event : {kToggle, kTapTempo}) {
        EventManager::sharedInstance().removeEventHandler(event);
    }
}

void ToolbarMetronomeController::setVolumeDb(qreal db) {
    m_metronome.setVolumeDB(static_cast<float>(db));
    emit volumeChanged();
}

void ToolbarMetronomeController::setBeat(int beat) {
    m_metronome.setBeatPosition(static_cast<float>(beat));
    emit beatChanged();
}

void ToolbarMetronomeController::toggle() {
    isOn() ? m_metronome.deactivate() : m_metronome.activate();
}

void ToolbarMetronomeController::stop() {
    m_metronome.deactivate();
    setBeat(0);
}

void ToolbarMetronomeController::tap() {
    const qint64 sinceTap = m_sinceTap.isValid() ? m_sinceTap.nsecsElapsed() : 0;
    m_sinceTap.start();
    if (sinceTap == 0) return;
    const double bpm = 60e9 / static_cast<double>(sinceTap);
    float slowest = 0.0f, fastest = 0.0f;
    m_metronome.getTempoRange(&slowest, &fastest);
    if (bpm < slowest || bpm >= fastest) return;
    setTempo(bpm);
    setBeat(0);
}

QString ToolbarMetronomeController::lockText() const {
    return m_metronome.isLocked() ? QString::fromStdWString(m_metronome.getLockText()) : QString();
}

void ToolbarMetronomeController::metronomeActiveChanged() {
    EventManager::sharedInstance().notifyStateChanged(kToggle, {}, isOn());
    emit activeChanged();
}
