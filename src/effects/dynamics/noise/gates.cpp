/*
 * Describes five noise gates as data for ThreeBandGate: a table of controls, two crossover
 * frequencies, a function from knobs to settings, and what the gate listens to. ThreeBandGate
 * calls that function again whenever a knob or the sample rate changes. The functions keep nothing
 * between calls, but the speeds they return hold only for the rate at that moment.
 */
#include "effects/dynamics/noise/gates.h"

#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "dsp/math/shareOfStep.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

namespace {

using Knobs = GateDesign::Knobs;

float shareWithin(float seconds) { return shareOfStep(seconds * g_sampleRate); }
// A gain that goes a fixed share of the way in each sample is a one-pole low-pass, so its speed
// can be given as a cutoff in Hz.
float cutoffShare(float hz) { return FiltOnePole::lowPassCoefficient(hz); }
GateBands inAllBands(float same) { return {same, same, same}; }

/// From -80 to -52 dB.
GateBands thresholdsOf(float knob) { return inAllBands(0.0024f * tapered(knob) + 0.0001f); }
/// The highs move fastest.
GateBands speedsOf(float knob) {
    // From 15, 7 and 2 Hz with the knob at 0 to 145, 77 and 22 Hz at 1.
    return {cutoffShare(130.0f * knob + 15.0f), cutoffShare(70.0f * knob + 7.0f),
            cutoffShare(20.0f * knob + 2.0f)};
}

// clang-format off

// Gates start silent over the hum of a single coil at -65 dBFS, and as fast to open as they can be.
constexpr ParamRow kControls[] = {
    ParamRow{"Threshold", 0.3f}.startingAt(0.7f),
    ParamRow{"Speed",     0.16f}.startingAt(1.0f),
    {"Spare",     0.0f, Control::Hidden},
};
// Opens and closes at the same speeds. The floor stays at its default of 0, so a closed band is
// silent.
GateSettings noisegate(const Knobs& knobs) {
    return {thresholdsOf(knobs[0]), speedsOf(knobs[1]), speedsOf(knobs[1])};
}

constexpr ParamRow kAmpControls[] = {
    ParamRow{"Threshold", 0.06f}.startingAt(0.85f),
    ParamRow{"Speed",     0.16f}.startingAt(1.0f),
    {"Spare",     0.0f, Control::Hidden},
};
GateSettings ampNoisegate(const Knobs& knobs) {
    const float threshold = tapered(knobs[0]), speed = knobs[1];
    // From about -90 dB to -52 dB. The middle band starts at half of this, about -96 dB, and meets
    // the ends at the top of the knob.
    const float ends = 0.00247f * threshold + 0.00003f;
    // The speed knob acts on the opening alone; closing takes fixed times.
    return {.thresholds = {ends, 0.0024849998f * threshold + 0.000015f, ends},
            .opening = {cutoffShare(130.0f * speed + 15.0f), cutoffShare(70.0f * speed + 7.5f),
                        cutoffShare(20.0f * speed + 2.5f)},
            .closing = {shareWithin(0.1f), shareWithin(0.13f), shareWithin(0.15f)}};
}

std::wstring basicModeText(float value) { return value > 0.5f ? L"MUTE" : L"REDUC"; }
constexpr ParamRow kBasicControls[] = {
    ParamRow{"Threshold", 0.01f}.startingAt(0.64f),
    ParamRow{"Attack",    0.7f}.startingAt(1.0f),
    ParamRow{"Release",   0.7f}.startingAt(0.3f),
    switchRow("Mode", 1.0f, basicModeText).withNames(),
};
// The release knob moves all bands at the speed of the highs. The floor of 0.1 leaves a closed
// band at -20 dB.
GateSettings basicGate(const Knobs& knobs) {
    return {.thresholds = thresholdsOf(knobs[0]),
            .opening = speedsOf(knobs[1]),
            .closing = inAllBands(speedsOf(knobs[2])[0]),
            .floor = knobs[3] > 0.5f ? 0.0f : 0.1f};
}

// The other way round from basicModeText: here the low end of the switch mutes.
std::wstring keyedModeText(float value) { return value < 0.5f ? L"MUTE" : L"REDUC"; }
constexpr ParamRow kKeyedControls[] = {
    ParamRow{"Threshold", 0.5f}.startingAt(0.7f),
    ParamRow{"Speed",     0.5f}.startingAt(1.0f),
    ParamRow{"Mode",      0.4f, Control::Switch, keyedModeText}.withNames(),
};
GateSettings keyedGate(const Knobs& knobs) {
    GateSettings to = noisegate(knobs);
    to.isDull = knobs[2] > 0.5f;
    // A band closes when its square is below that of the threshold, and no square is below 0.
    if (to.isDull) to.thresholds[1] = to.thresholds[2] = 0.0f;  // only the highs ever close
    return to;
}

// From -100 to -60 dB, that is, from 0.00001 to 0.001 as an amplitude.
float oneKnobDb(float knob) { return 40.0f * tapered(knob) - 100.0f; }
/// The effect's own text has another scale; the panel tells what acts.
std::wstring oneKnobText(float value) { return formatWide(L"%1.0fdB", 80.0f * value - 70.0f); }
std::wstring oneKnobPanelText(float value) { return formatWide(L"%1.0fdB", oneKnobDb(value)); }
constexpr ParamRow kOneKnobControls[] = {
    ParamRow{"Threshold", 0.01f, Control::Knob, oneKnobText}.shownAs(oneKnobPanelText).startingAt(1.0f),
};
// Without a speed knob, the bands move at 80, 42 and 12 Hz.
GateSettings oneKnobGate(const Knobs& knobs) {
    return {inAllBands(dbToGain(oneKnobDb(knobs[0]))), speedsOf(0.5f), speedsOf(0.5f)};
}

}  // namespace

// The extern declarations in the header make these constants visible to other sources.
// ThreeBandGate keeps a reference to its design, so a design must live as long as the effect.
constexpr GateDesign fxNoisegate =         {kControls,        1000.0f, 300.0f, noisegate,    GateDesign::SideChain};
constexpr GateDesign fxOlvexAmpNoisegate = {kAmpControls,     1400.0f, 300.0f, ampNoisegate, GateDesign::SideChain};
constexpr GateDesign fxNoisegateBasic =    {kBasicControls,   1000.0f, 300.0f, basicGate,    GateDesign::OwnInput};
constexpr GateDesign fxNoisegateOrrel =    {kKeyedControls,   1000.0f, 300.0f, keyedGate,    GateDesign::SideChain, GateDesign::Biquad};
constexpr GateDesign fxISPDecimatorG =     {kOneKnobControls, 1000.0f, 300.0f, oneKnobGate,  GateDesign::OwnInput};
