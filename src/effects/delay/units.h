#pragma once

#include <span>

#include "effects/registry.h"

// The effects of this family, kind by kind.
std::span<const EffectEntry> monoEchoEffects();
std::span<const EffectEntry> pingPongEffects();
std::span<const EffectEntry> echoModuleEffects();
