#include "effects/families.h"

std::span<const EffectEntry> builderEffects() { return {}; }
