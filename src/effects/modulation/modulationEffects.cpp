#include "effects/families.h"

std::span<const EffectEntry> modulationEffects() { return {}; }
