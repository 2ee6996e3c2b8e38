#pragma once

#include "effects/builder/BuilderFx.h"

/// Eight fixed bands; eight and five to place; and eight with a cut at each end, for pedals.
extern const BuilderDesign olvexPeaveyEQ, olvexEQ, olvexEQ5, fxOlvexDistGEQ;
