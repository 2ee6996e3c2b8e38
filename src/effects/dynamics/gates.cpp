/*
 * Turns the Threshold and Speed knobs of two three-band gates into thresholds and smoothing shares
 * for ThreeBandGate. Each design pairs its rows with the function that does so, and the function
 * sets thresholds and speeds band by band.
 */
#include "effects/dynamics/gates.h"

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/shareOfStep.h"

namespace {

float shareWithin(float seconds) { return shareOfStep(seconds * g_sampleRate); }
float cutoffShare(float hz) { return FiltOnePole::lowPassCoefficient(hz); }

// clang-format off

constexpr ParamRow kControls[] = {
    {"Threshold", 0.3f},
    {"Speed",     0.16f},
    {"Spare",     0.0f, Control::Hidden},
};
GateSettings noisegate(float threshold, float speed) {
    const float level = 0.0024f * KnobTaper::gainAt(0, threshold) + 0.0001f;
    // At the default Speed of 0.16 the bands follow at 35.8, 18.2 and 5.2 Hz, opening and closing
    // alike.
    const GateBands shares = {cutoffShare(130.0f * speed + 15.0f), cutoffShare(70.0f * speed + 7.0f),
                              cutoffShare(20.0f * speed + 2.0f)};
    return {{level, level, level}, shares, shares};
}

constexpr ParamRow kAmpControls[] = {
    {"Threshold", 0.06f},
    {"Speed",     0.16f},
    {"Spare",     0.0f, Control::Hidden},
};
GateSettings ampNoisegate(float threshold, float speed) {
    const float turned = KnobTaper::gainAt(0, threshold);
    // At a taper of 0 the outer thresholds are twice the middle one, 0.00003 to 0.000015; at 1 all
    // three meet at 0.0025.
    const float ends = 0.00247f * turned + 0.00003f;
    // Speed acts on the opening only; the closing times are fixed.
    return {.thresholds = {ends, 0.0024849998f * turned + 0.000015f, ends},
            .opening = {cutoffShare(130.0f * speed + 15.0f), cutoffShare(70.0f * speed + 7.5f),
                        cutoffShare(20.0f * speed + 2.5f)},
            .closing = {shareWithin(0.1f), shareWithin(0.13f), shareWithin(0.15f)}};
}

}  // namespace

constexpr GateDesign fxNoisegate =         {kControls,    1000.0f, 300.0f, noisegate};
constexpr GateDesign fxOlvexAmpNoisegate = {kAmpControls, 1400.0f, 300.0f, ampNoisegate};
