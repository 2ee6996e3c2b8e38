/*
 * Holds the one table from element names to the functions that build their processors, created at
 * the first call and handed out by reference, so callers can change it.
 */
#include "audio/audioElements.h"

#include "engine/BassBoost.h"
#include "engine/OutputStage.h"
#include "engine/SoundFlowModel.h"

std::map<std::string, ProcessorFactory>& audioElements() {
    // A name with nullptr is known but has no factory here, so test the entry before calling it.
    static std::map<std::string, ProcessorFactory> elements{
        {"AGSoundFlow", [] { return new SoundFlowModel; }},
        {"AGBassBoost", [] { return new BassBoost; }},
        {"AGOutputStage", [] { return new OutputStage; }},
        {"AGVrill", nullptr},
        {"AGSampler", nullptr},
        {"AGRecorder", nullptr},
        {"AGTuner", nullptr},
        {"AGMetronome", nullptr},
    };
    return elements;
}
