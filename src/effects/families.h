#pragma once

#include <span>

#include "effects/registry.h"

// Every family of effects lists its own, in a file of this name in its folder.
std::span<const EffectEntry> ampEffects();
std::span<const EffectEntry> builderEffects();
std::span<const EffectEntry> driveEffects();
std::span<const EffectEntry> modulationEffects();
std::span<const EffectEntry> delayEffects();
std::span<const EffectEntry> reverbEffects();
std::span<const EffectEntry> dynamicsEffects();
std::span<const EffectEntry> eqEffects();
std::span<const EffectEntry> pitchEffects();
std::span<const EffectEntry> utilityEffects();
