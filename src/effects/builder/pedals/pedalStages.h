#pragma once

#include "effects/builder/BuilderFx.h"

/// The clippers of pedals that players build, with what stands before and behind them; and two cuts
/// on their own.
extern const BuilderDesign fxOlvexDistPreDist, fxOlvexDistPostDist, fxOlvexDistFilter;
