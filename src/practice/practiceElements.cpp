#include "practice/practiceElements.h"

#include "audio/render/audioElements.h"
#include "core/files/folders.h"
#include "practice/CMetronomeImpl.h"
#include "practice/looper/CSamplerModel.h"
#include "practice/tracks/RecorderModel.h"
#include "practice/tuner/TunerModel.h"

namespace {

CMetronomeImpl* makeMetronome() {
    using enum CBeatSoundPreset::Sound;
    auto* const metronome = new CMetronomeImpl;
    auto& [wood, drums] = metronome->soundPresets;
    wood.setSound(Accent, resourcePath() / "HiBeat.wav");
    wood.setSound(Beat, resourcePath() / "LoBeat.wav");
    drums.setSound(Accent, resourcePath() / "Ride+Drum.wav");
    drums.setSound(Beat, resourcePath() / "Drum.wav");
    return metronome;
}

}  // namespace

void addPracticeElements() {
    audioElements()["AGMetronome"] = makeMetronome;
    audioElements()["AGRecorder"] = [] { return new RecorderModel; };
    audioElements()["AGSampler"] = [] { return new CSamplerModel; };
    audioElements()["AGTuner"] = [] { return new TunerModel; };
}
