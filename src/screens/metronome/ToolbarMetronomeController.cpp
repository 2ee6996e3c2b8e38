/*
 * Connects the metronome of the practice tools with the top bar in QML. Setters write straight to
 * the metronome, and its observer callbacks come back as signals, so changes made elsewhere show
 * too. The object registers itself on construction and must take itself off before it goes, or the
 * metronome would call a dead observer.
 */
#include "screens/metronome/ToolbarMetronomeController.h"

#include "app/withUnits.h"
#include "core/events/PlayerNews.h"

ToolbarMetronomeController::ToolbarMetronomeController(QObject* parent) : QObject(parent) {
    m_metronome.addObserver(this);
}

ToolbarMetronomeController::~ToolbarMetronomeController() { m_metronome.removeObserver(this); }

void ToolbarMetronomeController::setVolumeDb(qreal db) {
    // The observer callbacks that this class overrides include none for the volume, so the signal
    // is emitted here.
    m_metronome.setVolumeDB(static_cast<float>(db));
    emit volumeChanged();
}

QString ToolbarMetronomeController::volumeText() const {
    // Only a gain gets a sign of its own, as a loss brings its minus: 3 becomes "+3.0dB" before
    // withUnits.
    return withUnits((volumeDb() > 0.0 ? "+" : "") + QString::number(volumeDb(), 'f', 1) + "dB");
}

void ToolbarMetronomeController::setBeat(int beat) {
    m_metronome.setBeatPosition(static_cast<float>(beat));
    emit beatChanged();
}

void ToolbarMetronomeController::toggle() { mainController().practice->toggleMetronome(); }

void ToolbarMetronomeController::stop() {
    m_metronome.deactivate();
    setBeat(0);
}

void ToolbarMetronomeController::tap() {
    mainController().practice->tapTempo();
    emit beatChanged();
}

bool ToolbarMetronomeController::checkFree() const {
    if (!m_metronome.isLocked()) return true;
    answerPlayer(QString::fromStdWString(m_metronome.getLockText()).toStdString());
    return false;
}
