#include "effects/families.h"

std::span<const EffectEntry> delayEffects() { return {}; }
