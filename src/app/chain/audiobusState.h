#pragma once

#include <filesystem>

#include "app/AppParts.h"
#include "core/formats/json.h"

// A host that keeps a whole session of programs keeps this of ours, and gives it back.

/// "presetData", the chain as the text of a preset; "mainVolume", 0 to 1; "beatsPerMin".
Json::Value audiobusStateDictionaryForCurrentState(const AppParts& app);
/// What it doesn't hold stays as it is. A state that is damaged anywhere changes nothing.
Result<void> loadStateFromAudiobusStateDictionary(const Json::Value& state, const AppParts& app);

// The same dictionary as a JSON file.
Result<void> saveStateFile(const std::filesystem::path& file, const AppParts& app);
Result<Json::Value> readStateFile(const std::filesystem::path& file);
