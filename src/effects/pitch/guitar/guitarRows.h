#pragma once

#include <span>

#include "effects/frame/ParamRow.h"

/// The parameters of guitar modelling.
std::span<const ParamRow> guitarRows();
/// The gain of one of the player's five bands, in dB.
float userBandDb(int band, float value) noexcept;
float outputLevelDb(float value) noexcept;
