#pragma once

#include "effects/circuit/CircuitStage.h"

/// Makes a waveshaping stage: tubes, diodes and other clippers; null for any other stage.
std::unique_ptr<CircuitStage> makeCurve(const Stage& description, float oversampling);
