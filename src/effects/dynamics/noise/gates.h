/*
 * Declares the five gate designs from which a ThreeBandGate is built.
 */
#pragma once

#include "effects/dynamics/noise/ThreeBandGate.h"

extern const GateDesign fxNoisegate, fxOlvexAmpNoisegate, fxNoisegateBasic, fxNoisegateOrrel,
    fxISPDecimatorG;
