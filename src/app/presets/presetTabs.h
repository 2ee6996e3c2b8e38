#pragma once

#include "engine/presets/bankTabs.h"

/// Gives every tab a bank that exists: the first the factory's, the others the player's. Presets
/// from before there were banks go into the second's.
void fillPresetTabs();
