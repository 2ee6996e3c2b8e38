#pragma once

#include "core/json.h"

// A host that keeps a whole session of programs keeps this of ours, and gives it back.

/// "presetData", the chain as the text of a preset; "mainVolume", 0 to 1; "beatsPerMin".
Json::Value audiobusStateDictionaryForCurrentState();
/// What it doesn't hold stays as it is.
void loadStateFromAudiobusStateDictionary(const Json::Value& state);
