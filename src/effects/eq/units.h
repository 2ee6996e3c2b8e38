#pragma once

#include <span>

#include "effects/registry.h"

// Files of this folder that list their own effects.
std::span<const EffectEntry> splitEqualiserEffects();
std::span<const EffectEntry> programEqualiserEffects();
std::span<const EffectEntry> firEqualiserEffects();
std::span<const EffectEntry> autoWahEffects();
std::span<const EffectEntry> envelopeFilterEffects();
