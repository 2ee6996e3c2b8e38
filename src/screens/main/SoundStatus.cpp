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

bool SoundStatus::hasInput() const { return !cardPairs(soundCards()).empty(); }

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
    const auto& [unwired, reason] = engine.audioIO().complaint();
    const char* const kSilent = "No sound";
    const bool isSilent = !m_trouble.isEmpty() || unwired == kSilent;
    const QString sign = isSilent                                     ? kSilent
                         : isMuted()                                  ? "Muted"
                         : !unwired.empty()                           ? unwired.c_str()
                         : !plays                                     ? ""
                         : engine.mainModel().IsInputMuted()          ? "Input muted"
                         : !engine.audioIO().whyNoInterface().empty() ? "Wrong card"
                                                                      : "";
    update(m_isHeard, !isSilent && !isMuted(), &SoundStatus::signChanged);
    update(m_unwiredReason, QString::fromStdString(reason), &SoundStatus::signChanged);
    update(m_sign, sign, &SoundStatus::signChanged);
}
