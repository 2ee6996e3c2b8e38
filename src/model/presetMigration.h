#pragma once

#include <functional>
#include <string>

#include "core/Result.h"
#include "core/formats/json.h"

// User-built amps and pedals of earlier versions are brought to the layout of today.

/// The JSON form of a new block, with the defaults of its effect; null if there is no such effect.
using NewBlock = std::function<Json::Value(const std::string& blockId)>;

/// Whether a model preset is older than version 2.0.
bool canMigratePreset(const Json::Value& preset);
/// The preset as version 2.0, or why it can't become that.
Result<Json::Value> migratePreset(Json::Value preset, const NewBlock& newBlock);
/// The noise gate of an amp that has none of its own yet.
Json::Value defaultNoisegate();
