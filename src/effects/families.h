#pragma once

#include <initializer_list>
#include <span>
#include <vector>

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

/// For families that list their effects kind by kind.
inline std::vector<EffectEntry> joined(std::initializer_list<std::span<const EffectEntry>> kinds) {
    std::vector<EffectEntry> all;
    for (const auto kind : kinds) all.insert(all.end(), kind.begin(), kind.end());
    return all;
}
