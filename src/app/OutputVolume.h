#pragma once

#include <string>

#include "audio/AudioEngine.h"
#include "core/events/Observers.h"

/// The output slider, whoever moves it: a finger, a foot controller, another program.
class OutputVolume {
public:
    explicit OutputVolume(AudioEngine& engine) : m_engine(engine) {}

    /// 0 to 1. What isn't finite is ignored, the rest bounded.
    void setOutputVolumeToValue(float value);
    float value() const { return m_engine.volume(); }
    float volumeInDb() const;
    /// "−8.9 dB"
    std::string text() const;

    Observers<> changed;

private:
    AudioEngine& m_engine;
};
