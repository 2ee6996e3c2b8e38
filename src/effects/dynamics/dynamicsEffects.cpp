#include "effects/families.h"

std::span<const EffectEntry> dynamicsEffects() { return {}; }
