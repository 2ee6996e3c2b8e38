/*
 * Declares one function for each kind of reverb, through which the effect tables can be reached as
 * read-only spans without knowing the classes behind them.
 */
#pragma once

#include <span>

#include "effects/registry.h"

// The effects of this family, kind by kind.
std::span<const EffectEntry> roomReverbEffects();
std::span<const EffectEntry> voicedReverbEffects();
std::span<const EffectEntry> acousticReverbEffects();
std::span<const EffectEntry> rackReverbEffects();
std::span<const EffectEntry> ambientReverbEffects();
std::span<const EffectEntry> masteringReverbEffects();
std::span<const EffectEntry> plainSpringEffects();
std::span<const EffectEntry> springReverbEffects();
std::span<const EffectEntry> tankReverbEffects();
