#pragma once

#include <span>

#include "effects/registry.h"

// Each file of this folder lists its own effects.
std::span<const EffectEntry> splitterEffects();
std::span<const EffectEntry> mixerEffects();
std::span<const EffectEntry> imagerEffects();
