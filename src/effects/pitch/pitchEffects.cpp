#include "effects/families.h"

std::span<const EffectEntry> pitchEffects() { return {}; }
