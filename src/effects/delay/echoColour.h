#pragma once

#include "effects/FilterRow.h"

/// How old echoes sound: no rumble, little mud, and a soft top.
inline constexpr FilterRow kEchoColour[] = {
    {&FiltBiquad::designHighPass, 0.0f, 80.0f, 1.24f},
    {&FiltBiquad::designPeaking, -4.05f, 251.0f, 1.0f},
    {&FiltBiquad::designPeaking, 1.92f, 774.0f, 0.38f},
    {&FiltBiquad::designPeaking, -2.69f, 1600.0f, 1.0f},
};
