#pragma once

#include "dsp/filters/FilterChain.h"

/// How old echoes sound: no rumble, little mud, and a soft top.
inline constexpr FilterRow kEchoColour[] = {
    {biquad::highPass, 0.0f, 80.0f, 1.24f},
    {biquad::peaking, -4.05f, 251.0f, 1.0f},
    {biquad::peaking, 1.92f, 774.0f, 0.38f},
    {biquad::peaking, -2.69f, 1600.0f, 1.0f},
};
