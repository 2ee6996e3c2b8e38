#pragma once

#include "effects/circuit/Stage.h"

/// A whole amplifier: a circuit, its cabinet and its level.
struct AmpDesign : CircuitDesign {
    constexpr AmpDesign(std::span<const ParamRow> params, std::span<const Stage> stages,
                        Stage speaker, Amount level)
        : CircuitDesign(params, stages), cabinet(speaker), gain(stage::gain(level)) {
        check(gain);
    }

    Stage cabinet;
    Stage gain;
};
