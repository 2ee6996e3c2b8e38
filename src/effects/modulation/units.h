#pragma once

#include <span>

#include "effects/registry.h"

// The effects of this family, kind by kind.
std::span<const EffectEntry> chorusEffects();
std::span<const EffectEntry> flangerEffects();
std::span<const EffectEntry> phaserEffects();
std::span<const EffectEntry> tremoloEffects();
std::span<const EffectEntry> rotaryEffects();
