/*
 * Describes three amplifiers as constant tables, each a list of controls and a chain of stages,
 * joined at the end into designs. Chains look controls up by label, which is what tells apart the
 * many rows whose first string is the same "Knob". Two designs share one row of speaker filters,
 * while the third names a cabinet instead.
 */
#include <utility>

#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"
#include "effects/frame/knobLaws.h"

// Wide-band amplifiers with equalisers of their own, for bass, acoustic guitar or a preamp in
// front.
using namespace stage;
// clang-format off

namespace {

// Shared by ampSuperBassman and ampAcoustic360: a change here alters the sound of both.
constexpr Stage kSpeaker[] = {
    peak(3, 1040, 3),
    peak(3, 125, 2),
    highPass(60, 0.707),
    peak(-8, 205, 2),
    peak(-12, 533, 1),
    peak(9, 2410, 0.5),
    peak(-6, 4480, 3),
    highShelf(-15, 8650, 3),
};

constexpr ParamRow kSuperBassmanControls[] = {
    dial("Knob",    "Master",   0.5).startingAt(0.2),
    dial("Knob",    "Drive",    0.5),
    centred("Knob", "Bass",     0.6),
    dial("Knob",    "Mid freq", 0.4).shownAs(middleHzText),
    centred("Knob", "Middle",   0.4),
    centred("Knob", "Treble",   0.6),
    toggle("Knob",  "Bright",   0),
};
// keepDry() sets aside the sound before the first triode, and blend() mixes it with the triode's
// output by the Drive knob. The dcBlock between them therefore touches only the driven part.
// Master stands before the second triode, so it also sets how hard that one is driven.
constexpr Stage kSuperBassmanChain[] = {
    dcBlock(20),
    keepDry(),
    triode(1.9952623, 0.53),
    dcBlock(20),
    blend(map("Drive", tapered), 1, -1),
    dcBlock(50),
    highShelf(6, 925, 2).when("Bright"),
    peak(range("Bass", -15, 15), 82, 1),
    peak(range("Middle", -15, 15), kMiddleHz, 1),
    peak(range("Treble", -15, 15), 4500, 0.5),
    taper(3, "Master"),
    triode(3.9810717, 0.12328),
    dcBlock(20),
};

// The knob spans 0 to 12 dB into the triode: 0 gives a gain of 1, 0.5 gives 6 dB or about 2.
float acoustic360Drive(float v) { return dbToGain(12 * v); }
constexpr float acoustic360Hz(float stop) {
    constexpr std::pair<float, float> kHz[] = {
        {0.3f, 50}, {0.4f, 100}, {0.5f, 200}, {0.6f, 400}, {0.7f, 1000}};
    for (const auto& [below, hz] : kHz) {
        if (stop < below) return hz;
    }
    return 2200;
}
std::wstring acoustic360HzText(float stop) { return formatWide(L"%.0f", acoustic360Hz(stop)); }
// One stop for each of the six results of acoustic360Hz; a new stop needs a bound of its own
// there, or two stops share a frequency.
constexpr float kHzStops[] = {0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f};
constexpr ParamRow kAcoustic360Controls[] = {
    dial("Knob",    "Volume",    0.6).startingAt(0.26),
    dial("Knob",    "Drive",     0.5),
    dial("Knob",    "Blend",     0.5),
    dial("Knob",    "Treble",    0.6),
    dial("Knob",    "Bass",      0.6),
    {.label = "EQ freq", .initial = 0.5, .control = Control::SteppedKnob, .text = acoustic360HzText,
     .stops = kHzStops, .name = "Knob"},
    centred("Knob", "EQ",        0.3),
};
constexpr Stage kAcoustic360Chain[] = {
    dcBlock(20),
    taper(3, "Volume"),
    tone(Tonestack::JCM800, "Bass", 0.8, "Treble"),
    peak(range("EQ", -12, 12), map("EQ freq", acoustic360Hz), 1),
    keepDry(),
    triode(map("Drive", acoustic360Drive), 0.53),
    dcBlock(20),
    blend("Blend", -1, 1),
    dcBlock(20),
    triode(3.9810717, 0.12328),
    dcBlock(20),
    sag({.attackSeconds = 0.05, .releaseSeconds = 0.2, .threshold = 0.4430982, .ratio = 3}),
    peak(4.5, 200, 1.14),
    lowPass(8130, 0.71),
};

constexpr ParamRow kPowerampControls[] = {
    dial("PreampVol", "Volume",   0.7).startingAt(0.53),
    dial("Presence",  "Presence", 0.4),
    centred("Bass",   "Bass",     0.6),
    centred("Middle", "Middle",   0.4),
    centred("Treble", "Treble",   0.6),
};
// With no control for its frequency, Middle stays at 700 Hz here. Volume comes after the equaliser
// and Presence but before pushPull, so all of them decide how far the tubes are driven.
constexpr Stage kPowerampChain[] = {
    dcBlock(20),
    peak(range("Bass", -15, 15), 82, 1),
    peak(range("Middle", -15, 15), 700, 1),
    peak(range("Treble", -15, 15), 4500, 1),
    knob("Presence", &kBassPresence),
    taper(3, "Volume"),
    pushPull(1.9952623, 0.2),
    dcBlock(20),
    sag({.attackSeconds = 0.05, .releaseSeconds = 0.2, .threshold = 0.44309822, .ratio = 3}),
    peak(6.5, 100, 1),
    peak(-2.5, 500, 0.7),
    highShelf(3.5, 2500, 2),
};

}  // namespace

constexpr AmpDesign ampSuperBassman = {kSuperBassmanControls, kSuperBassmanChain, row(kSpeaker), 2.5};
constexpr AmpDesign ampAcoustic360 =  {kAcoustic360Controls, kAcoustic360Chain, row(kSpeaker), 2.5};
constexpr AmpDesign ampPoweramp =     {kPowerampControls, kPowerampChain, cabinet(22, 512), 2, -6.3};
