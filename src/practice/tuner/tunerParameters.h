#pragma once

#include "practice/tuner/Tuner.h"

// A reading by numbers, each within what a small display can show: 0 is the frequency, 1 the cents,
// 2 the octave, and 3 is 1 while there is no pitch.

/// -1 for any other number.
float GetParameter(const TunerReading& reading, int index) noexcept;
const char* GetParameterName(int index) noexcept;
/// The note's name for 0, the unit for 1.
const char* GetParameterText(const TunerReading& reading, int index) noexcept;
