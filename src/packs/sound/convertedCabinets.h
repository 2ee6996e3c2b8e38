#pragma once

#include "core/formats/json.h"

/// Marks a block that a migration made in the place of an older one.
inline constexpr char kIsConverted[] = "isConverted";

/// The cabinets of older amps were louder than those that took their place. Turns up the
/// microphones of the converted cabinets of an amp that was just brought to version 2.0, so that it
/// sounds as loud as before.
void turnUpConvertedCabinets(Json::Value& preset);
