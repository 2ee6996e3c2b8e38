#pragma once

#include "effects/Figure.h"
#include "screens/faces/Seed.h"

/// What the seed decides about a wave, once for the string and all its companions.
struct WaveShape {
    double turns = 2.0;      // f
    double lowerHalf = 1.0;  // weakens what lies below
    double swell = 0.0;      // louder (above 0) or quieter towards the end
    double bells[3] = {};    // where an equaliser lifts...
    double lifts[3] = {};    // ...and how much
};

/// How far the string leaves its rest, about -1 to 1. x runs from 0 to 1 along it, t from 0 (the
/// string) to 1 (its last companion), j counts the companions.
using Wave = double (*)(double x, double t, int j, const WaveShape& shape);

/// How the wave of a figure is drawn.
struct Drawing {
    Wave wave = nullptr;
    bool drive = false;
};

/// Calm for those that have no wave of their own.
Drawing drawingOf(Figure figure);
WaveShape shapeOf(const Drawing& drawing, Seed& seed);
/// The wave as it is drawn: at rest at both ends, so that neighbours join to one string.
double displacement(const Drawing& drawing, const WaveShape& shape, double x, double t, int j);
