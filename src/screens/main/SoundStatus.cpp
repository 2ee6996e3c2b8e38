#include "screens/main/SoundStatus.h"

#include "audio/devices/soundCards.h"

SoundStatus::SoundStatus(QObject* parent) : QObject(parent) {
    m_observers = {
        m_controller.volume.changed.add([this] { emit volumeChanged(); }),
        m_controller.tick.changed.add([this] { refresh(); }),
    };
}

void SoundStatus::setVolume(qreal value) {
    m_controller.volume.setOutputVolumeToValue(static_cast<float>(value));
}

bool SoundStatus::hasSoundCard() const { return !soundCards().empty(); }

/// Tells only what has changed: a still window isn't drawn again.
void SoundStatus::refresh() {
    const auto update = [this](auto& kept, auto now, void (SoundStatus::*changed)()) {
        if (kept == now) return;
        kept = now;
        emit(this->*changed)();
    };
    update(m_level, qreal(m_controller.tick.meterPosition()), &SoundStatus::levelChanged);
    update(m_cpuPercent, m_controller.tick.cpuPercent(), &SoundStatus::cpuPercentChanged);
    AudioEngine& engine = m_controller.engine;
    const bool plays = engine.audioIO().isPlaying();
    update(m_trouble, QString::fromStdString(plays ? "" : engine.audioIO().trouble()),
           &SoundStatus::troubleChanged);
    const auto& [sign, reason] = engine.audioIO().complaint();
    update(m_unwiredSign, QString::fromStdString(sign), &SoundStatus::unwiredChanged);
    update(m_unwiredReason, QString::fromStdString(reason), &SoundStatus::unwiredChanged);
    update(m_isInputMuted, plays && engine.mainModel().IsInputMuted(),
           &SoundStatus::inputMutedChanged);
}
