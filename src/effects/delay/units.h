/*
 * Declares one function for each kind of delay; each returns a view of effect entries, not a copy,
 * so the entries have to outlive the caller's use of them.
 */
#pragma once

#include <span>

#include "effects/registry.h"

// The effects of this family, kind by kind.
std::span<const EffectEntry> monoEchoEffects();
std::span<const EffectEntry> pingPongEffects();
std::span<const EffectEntry> echoModuleEffects();
std::span<const EffectEntry> reverseDelayEffects();
std::span<const EffectEntry> clippingDelayEffects();
std::span<const EffectEntry> threeHeadEffects();
std::span<const EffectEntry> drumEchoEffects();
std::span<const EffectEntry> oneTapeEffects();
std::span<const EffectEntry> barPatternEffects();
std::span<const EffectEntry> loopedPatternEffects();
std::span<const EffectEntry> toneStageEffects();
