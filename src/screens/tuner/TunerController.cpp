/*
 * Every 50 ms while active, takes a reading from the shared tuner model and moves the shown values
 * a part of the way towards it, so that they glide rather than jump. setActive() runs the timer
 * and counts the active controllers, so that the model listens as long as one of them is left. A
 * new start clears what was shown, except the position on the strip.
 */
#include "screens/tuner/TunerController.h"

#include <cmath>

#include "screens/tuner/TunerSettings.h"

TunerController::TunerController(QObject* parent) : QObject(parent) {
    constexpr int kRefreshMs = 50;
    m_timer.setInterval(kRefreshMs);
    connect(&m_timer, &QTimer::timeout, this, &TunerController::update);
    TunerSettings::apply();
}

void TunerController::setActive(bool active) {
    // The destructor comes through here too: one that is already inactive must not lower the count
    // again.
    if (active == isActive()) return;
    if (active) startAnew();
    active ? m_timer.start() : m_timer.stop();
    static int listeners = 0;  // the tuner screen may come before the stage's tuner has gone
    listeners += active ? 1 : -1;
    listeners > 0 ? m_model.Activate() : m_model.Deactivate();
    postNotification({kTunerListens, "", listeners > 0});
    emit activeChanged();
}

void TunerController::startAnew() {
    m_model.listenAnew();
    m_reading = {};
    m_currentCent = m_glow = 0.0;
    m_strength = kFaint;
    emit updated();
}

QString TunerController::advice() const {
    if (!hasPitch()) return "Play a string";
    if (isInTune()) return "In tune";
    const int cents = qRound(std::abs(m_currentCent));
    return QString(m_currentCent > 0.0 ? "+%1 %2, tune down" : "−%1 %2, tune up")
        .arg(cents)
        .arg(cents == 1 ? "cent" : "cents");
}

void TunerController::update() {
    const TunerReading before = std::exchange(m_reading, m_model.stringReading());
    if (isNew()) return;
    const double part = TunerSettings::needleSpeed();
    const double cents = m_reading.cents;
    const double position = (m_reading.note + cents / 100.0) / 12.0;
    // The remainder is at most half an octave either way: from B at 11/12 to C at 0 the strip
    // moves up by 1/12, not down by 11/12. So m_currentNote may leave the range of 0 to 1.
    m_currentNote += part * std::remainder(position - m_currentNote, 1.0);
    // On its way from the note before, the needle would give advice that isn't true.
    const bool isSameNote = before.isPitch && before.note == m_reading.note;
    if (hasPitch()) m_currentCent += (isSameNote ? part : 1.0) * (cents - m_currentCent);
    m_glow += ((isInTune() ? 1.0 : 0.0) - m_glow) / 5.0;
    if (m_glow < 0.004) m_glow = 0.0;  // a screen that stands still isn't drawn again
    m_strength = std::clamp(m_strength + (hasPitch() ? 0.05 : -0.05), kFaint, 1.0);
    emit updated();
}
