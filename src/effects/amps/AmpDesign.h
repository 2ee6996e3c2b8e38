#pragma once

#include "dsp/math/gain.h"
#include "effects/circuit/Stage.h"

/// A whole amplifier: a circuit, its cabinet and its level. When it is picked, its last level knob
/// starts where it is as loud as the factory presets, as a mean of several ways to play; that of a
/// head, before a cabinet at its default level.
struct AmpDesign : CircuitDesign {
    constexpr AmpDesign(std::span<const ParamRow> params, std::span<const Stage> stages,
                        Stage speaker, Amount level, float speakerMakeUpDb = 0.0f)
        : CircuitDesign(params, stages),
          cabinet(speaker),
          gain(stage::gain(level)),
          makeUpDb(speakerMakeUpDb) {
        check(gain);
    }

    Stage makeUp() const { return stage::gain(dbToGain(makeUpDb)); }

    Stage cabinet;
    Stage gain;
    /// Stored cabinets are all equally loud, the amps before them are not. With its make-up gain,
    /// an amp at its defaults is as loud as the factory presets; `amplevels` tells.
    float makeUpDb;
};
