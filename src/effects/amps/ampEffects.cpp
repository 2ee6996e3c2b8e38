#include "effects/families.h"

std::span<const EffectEntry> ampEffects() { return {}; }
