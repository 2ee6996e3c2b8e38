#include "effects/families.h"

std::span<const EffectEntry> utilityEffects() { return {}; }
