#pragma once

#include <span>

#include "effects/registry.h"

// Files of this folder that list their own effects.
std::span<const EffectEntry> studioCompressorEffects();
std::span<const EffectEntry> advancedCompressorEffects();
std::span<const EffectEntry> multibandCompressorEffects();
std::span<const EffectEntry> humAndHissEffects();
std::span<const EffectEntry> autoGainEffects();
std::span<const EffectEntry> limiterEffects();
std::span<const EffectEntry> acousticPreampEffects();
