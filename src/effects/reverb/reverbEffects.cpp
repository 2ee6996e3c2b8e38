#include "effects/families.h"

std::span<const EffectEntry> reverbEffects() { return {}; }
