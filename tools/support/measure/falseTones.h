#pragma once

#include <span>

struct FalseTone {
    double db;  // of the note's loudest harmonic
    double hz;
};

/// The loudest tone that is no harmonic of the note: what aliasing folds back into a sound. Looks
/// at the last 32,768 samples, from 20 Hz on; what lies within 10 Hz of a harmonic counts as one.
FalseTone loudestFalseTone(std::span<const float> sound, double noteHz, double rateHz);
