#include "effects/families.h"

std::span<const EffectEntry> eqEffects() { return {}; }
