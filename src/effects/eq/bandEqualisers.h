/*
 * Declares four equaliser circuits that are defined as constants in a source file.
 */
#pragma once

#include "effects/circuit/Stage.h"

extern const CircuitDesign FxEQ10, FxEQ4, fxAcousticEQ, FxPostEQ;
