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
    if (active == isActive()) return;
    active ? m_timer.start() : m_timer.stop();
    active ? m_model.Activate() : m_model.Deactivate();
    emit activeChanged();
}

void TunerController::update() {
    m_reading = m_model.reading();
    if (isNew()) return;
    const double part = TunerSettings::needleSpeed();
    const double cents = m_reading.cents;
    const double position = (m_reading.note + cents / 100.0) / 12.0;
    m_currentNote += part * std::remainder(position - m_currentNote, 1.0);
    m_currentCent += part * (cents - m_currentCent);
    m_glow += ((std::abs(m_currentCent) < 1.0 ? 1.0 : 0.0) - m_glow) / 5.0;
    m_strength = std::clamp(m_strength + (m_reading.isPitch ? 0.05 : -0.05), 0.3, 1.0);
    emit updated();
}
