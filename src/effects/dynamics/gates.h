/*
 * Gives the two gate designs external linkage, which constants lack by default.
 */
#pragma once

#include "effects/dynamics/ThreeBandGate.h"

extern const GateDesign fxNoisegate, fxOlvexAmpNoisegate;
