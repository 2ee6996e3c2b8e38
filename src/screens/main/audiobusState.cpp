/*
 * Packs the current sound into one JSON object and restores it from there: the preset as XML, the
 * main volume and the tempo. Both directions share the three keys below, so a changed key makes
 * states saved before lose that part. On loading, a missing key leaves that setting as it is.
 */
#include "screens/main/audiobusState.h"

#include "app/MainController.h"
#include "control/EventManager.h"
#include "screens/chain/SoundFlowController.h"

namespace {

constexpr char kPreset[] = "presetData";
constexpr char kVolume[] = "mainVolume";
constexpr char kTempo[] = "beatsPerMin";

// Null if the graph has no processor of that id or it isn't a metronome; both callers test for
// this and then leave the tempo out.
IMetronome* metronome() {
    return dynamic_cast<IMetronome*>(
        mainController().engine.graph().audioProcessorOfId("metronome"));
}

}  // namespace

Json::Value audiobusStateDictionaryForCurrentState() {
    Json::Value state;
    state[kPreset] = soundFlowController().currentStatusXMLString();
    state[kVolume] = EventManager::sharedInstance().valueForEvent("Main.Volume");
    if (IMetronome* const beats = metronome()) state[kTempo] = beats->getTempo();
    return state;
}

void loadStateFromAudiobusStateDictionary(const Json::Value& state) {
    const auto number = [&state](const char* key) {
        return static_cast<float>(numberIn(member(state, key)));
    };
    if (!member(state, kVolume).isNull()) {
        mainController().volume.setOutputVolumeToValue(number(kVolume));
    }
    IMetronome* const beats = metronome();
    if (beats && !member(state, kTempo).isNull()) {
        beats->setTempo(number(kTempo));
        // The beat goes back to 0 along with the new tempo, so that the measure starts afresh.
        beats->setBeatPosition(0.0f);
    }
    if (const Json::Value& preset = member(state, kPreset); !preset.isNull()) {
        Json::Value info;
        info[kPreset] = preset;
        // The preset isn't loaded here but asked for by a notification, which carries the XML
        // under the same key as the state.
        postNotification({"LoadPreset", "", info});
    }
}
