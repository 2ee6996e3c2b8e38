/*
 * Holds the knob tables and the middle band's range that amplifier files have in common. The
 * constants are inline, so all files share one copy, and a changed number is heard in each amp
 * that names it: kAc30Presence, for one, serves two chains in ac30.cpp.
 */
#pragma once

#include "effects/amps/AmpDesign.h"

// Controls that several amplifiers share.
// clang-format off

inline constexpr GainKnobTable kPresence = {{
    // low       middle      high        Hz   Hz
    {0.27025634, 0.27025634, 0.27025634, 100, 3020},
    {0.20796825, 0.29196826, 0.29196826, 100, 3000},
    {0.21145016, 0.33745006, 0.33745006, 260, 3000},
    {0.20999978, 0.2616308,  0.6816304,  110,  860},
    {0.2044709,  0.7924703,  0.9604702,  440, 2840},
}};

// Works by taking away: from the first row to the last the highs fall from 0.577 to 0, whereas in
// kPresence they rise from 0.27 to 0.96.
inline constexpr GainKnobTable kAc30Presence = {{
    {0.69329345, 0.5812935,  0.5772936,  120,  930},
    {0.69400895, 0.5220091,  0.5180091,  170,  900},
    {0.69485045, 0.39485073, 0.38685074, 280, 1400},
    {0.999999,   0.58338785, 0.20338826,  35,  560},
    {0.69171715, 0.4437174,  0,          580,  680},
}};

inline constexpr GainKnobTable kBassPresence = {{
    {0.30074844, 0.41731974, 0.27160564,  60, 1700},
    {0.35640183, 0.41468748, 0.35640183, 140, 2820},
    {0.3252481,  0.44181934, 0.44181934, 140, 3000},
    {0.31127083, 0.48612773, 0.5444134,  220, 1440},
    {0.35728619, 0.5321431,  0.707,      500, 1750},
}};

inline constexpr GainKnobTable kJcm800Preamp = {{
    {0,         0,         0.0056,    550, 4200},
    {0.0048,    0.0064,    0.115992, 2220, 5980},
    {0.0275212, 0.0387212, 0.4,       360, 4130},
    {0.31893,   0.32293,   1,          80, 1390},
    {0.667965,  0.647965,  1,         660, 1010},
}};

inline constexpr GainKnobTable kTwinPreamp = {{
    {0.0048,    0.0040845, 0.0322845,  310, 5790},
    {0.0100734, 0.0088734, 0.0624734, 1170, 5800},
    {0.0272041, 0.0260041, 0.0872041, 1640, 4480},
    {0.145441,  0.142441,  0.224441,  1460, 4260},
    {0.8484547, 0.8484547, 0.8484547,  110, 3000},
}};

/// Where a movable middle band of an equaliser lies.
inline constexpr Amount kMiddleHz = stage::range("Mid freq", 200, 800);
// The rate can be 0 because a range doesn't use it: a value of 0.5 gives 200 + 600 * 0.5 = 500 Hz.
inline std::wstring middleHzText(float value) { return text::plainHertz(kMiddleHz.at(value, 0)); }
