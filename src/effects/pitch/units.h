#pragma once

#include <span>

#include "effects/registry.h"

// Each file of these folders lists its own effects.
std::span<const EffectEntry> glidePedalEffects();
std::span<const EffectEntry> octaverEffects();
std::span<const EffectEntry> polyOctaverEffects();
std::span<const EffectEntry> divePedalEffects();
std::span<const EffectEntry> harmonizerEffects();
std::span<const EffectEntry> dividerEffects();
std::span<const EffectEntry> synthEffects();
