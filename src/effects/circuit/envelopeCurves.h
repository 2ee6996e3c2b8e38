#pragma once

#include "effects/circuit/CircuitStage.h"

/// Clippers whose bias follows the envelope of the sound; null for any other stage.
std::unique_ptr<CircuitStage> makeEnvelopeCurve(const Stage& description, float oversampling);
