/*
 * Declares the designs of the band equalisers for the lists of effects.
 */
#pragma once

#include "effects/circuit/Stage.h"

extern const CircuitDesign FxEQ10, FxEQ4, fxAcousticEQ, FxPostEQ, FxPreEQ, FxEQ6, FxBassEQ,
    FxHpfPro;
extern const CircuitDesign fxAcousticEQVantle, fxPQ4Brannt, fxPresonusEQ3B;
