#include "effects/families.h"

std::span<const EffectEntry> driveEffects() { return {}; }
