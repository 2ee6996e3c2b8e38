/*
 * Holds one table of factories for the whole program. Callers get a reference, so later lookups
 * see what was added.
 */
#include "audio/render/audioElements.h"

#include "engine/chain/SoundFlowModel.h"
#include "engine/graph/BassBoost.h"
#include "engine/graph/OutputStage.h"

std::map<std::string, ProcessorFactory>& audioElements() {
    // Made on the first call, so even initializers of other files can use it.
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
