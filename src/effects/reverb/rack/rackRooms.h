#pragma once

#include "effects/reverb/rack/FDNReverb.h"

/// What a knob of the panel makes of one of the engine.
struct RackRange {
    float most, least;
    float at(float knob) const noexcept { return least + (most - least) * knob; }
};
struct RackRoom {
    const wchar_t* name;
    float early;
    RackRange decay, highDecay, late;
    FDNReverb::Values engine;
};

/// The room that a value of the type list stands for, or null.
const RackRoom* rackRoomOf(float value) noexcept;
