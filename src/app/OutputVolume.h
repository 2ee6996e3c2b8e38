#pragma once

#include <string>

#include "audio/AudioEngine.h"
#include "core/events/Observers.h"

class SoundFlowController;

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

    /// Written into the chain's file and restored from it: after a power cut, the volume is the one
    /// at which that sound was heard. This outlives `chain`.
    void keepWith(SoundFlowController& chain);

    Observers<> changed;

private:
    AudioEngine& m_engine;
};
