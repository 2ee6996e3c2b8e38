#pragma once

#include "effects/circuit/CircuitStage.h"

/// Tubes, diodes and whatever else bends the wave; null for any other stage.
std::unique_ptr<CircuitStage> makeCurve(const Stage& description);
