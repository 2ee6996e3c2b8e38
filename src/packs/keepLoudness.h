#pragma once

#include "core/json.h"

/// The cabinets of older amps were louder than those that took their place. Turns up the
/// microphones of an amp that was just brought to version 2.0, so that it sounds as loud as before.
void keepLoudness(Json::Value& preset);
