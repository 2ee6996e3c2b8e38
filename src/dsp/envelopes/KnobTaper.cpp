/*
 * Turns a knob position into a gain with one of five fixed polynomials, chosen by the type code;
 * it keeps no state, so the smoothing is left to the glide that receives the gain.
 */
#include "dsp/envelopes/KnobTaper.h"

namespace {

struct Taper {
    double c1, c2, c3, c4;
};

// clang-format off
constexpr Taper kAudio     = {0.104723672082216, 0.015714188195984, -0.250596548961738, 1.10445688471751};
constexpr Taper kSteep     = {4.21980554357958,  -7.55416888963009, 6.50488331731685,   -2.17069664375595};
constexpr Taper kEarly     = {2.11527060954362,  -1.83435992861297, 0.941062816522106,  -0.221074510317038};
constexpr Taper kLinear    = {1.0,               0.0,               0.0,                0.0};
constexpr Taper kEverybody = {0.37623838,        0.31467932,        0.16335705,         0.1445363};
// clang-format on

const Taper& taperOf(int32_t type) noexcept {
    switch (type) {
        case 1: return kAudio;
        case 4: return kSteep;
        case 5: return kEarly;
        case 6: return kLinear;
        default: return kEverybody;
    }
}

}  // namespace

float KnobTaper::gainAt(int32_t type, float knob) noexcept {
    const Taper& taper = taperOf(type);
    const double x = knob;
    // No term is constant, so a knob at 0 gives exactly 0. At 0.5, type 1 gives about 0.094 and
    // type 4 about 0.9.
    return static_cast<float>(x * (taper.c1 + x * (taper.c2 + x * (taper.c3 + x * taper.c4))));
}
