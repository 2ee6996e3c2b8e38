#pragma once

#include <string>

#include "core/formats/json.h"

/// What a setting holds until the player has chosen: the "Default" of its row in the panes of
/// settings, which lie in resources/settings. Null for a key without a row. Main thread.
const Json::Value& initialSetting(const std::string& key);
