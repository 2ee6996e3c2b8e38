/*
 * Defines five fuzz pedals as rows of controls and chains of stages, paired at the end for the
 * table in driveEffects.cpp. Input filters and the fuzz knob come before the clipper, low cuts and
 * the level behind it.
 */
#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Clippers so steep that hardly any of the wave's own shape is left.
using namespace stage;
// clang-format off

namespace {

// A polynomial in nested form, without a constant term, so 0 is silent. Halfway it gives about
// 0.30, at the top about 0.999.
float fuzzVolume(float x) {
    return x * (1.0049686f + x * (-4.9826275f + x * (14.010824f + x * (-13.627608f + x * 4.5934432f))));
}
constexpr DiodeShape kFuzzDiodes = {0, 493.38693, 0, 1, 1053.329, -11.560326};

constexpr ParamRow kFuzzControls[] = {
    {"Volume", 0.5f},
    {"Fuzz",   0.5f},
};
constexpr Stage kFuzz[] = {
    knob("Fuzz", &kFuzzGain),
    limit(1),
    up(), diodes(1, 1, &kFuzzDiodes), antiAlias(), down(),
    onePoleHighPass(60),
    gain(map("Volume", fuzzVolume)),
};

constexpr ParamRow kFuzzBasicControls[] = {
    {"Level", 0.6f},
    {"Fuzz",  0.6f},
};
constexpr Stage kFuzzBasic[] = {
    onePoleHighPass(20),
    knob("Fuzz", &kFuzzGain),
    up(), antiAlias(), steepClipper(), antiAlias(), down(),
    onePoleHighPass(60),
    onePoleLowPass(1000),
    taper(0, "Level"),
    gain(0.3),
};

constexpr Stage kBigMuff[] = {
    taper(0, "Sustain"),
    onePoleHighPass(100),
    onePoleLowPass(1500),
    up(), antiAlias(), steepClipper(1.4516129), antiAlias(), down(),
    dcPole(0.997),
    onePoleLowPass(2000),
    onePoleLowPass(3100),
    knob("Tone", &kScoopTone),
    taper(0, "Level"),
};

constexpr ParamRow kOctaviaControls[] = {
    {"Drive", 0.75f},
    {"Tone",  0.5f},
    {"Level", 0.6f},
};
constexpr Stage kOctavia[] = {
    onePoleHighPass(500),
    taper(0, "Drive"),
    up(), antiAlias(), steepClipper(), antiAlias(), down(),
    onePoleHighPass(60),
    onePoleLowPass(3000),
    highShelf(range("Tone", -9, 3), 1500, 0.7),
    taper(0, "Level"),
    gain(0.3),
};

float shiftedDrive(float knob) { return dbToGain(12.0f * tapered(knob)); }
// Read like the shapes in fuzzCircuits.h, this is 0.8x / (0.1 + |x|): 0.4 at an input of 0.1, and
// never quite 0.8.
constexpr DiodeShape kSaturation = {0, 0.8, 0, 0.1, 1, 0};

constexpr ParamRow kFuzzBasic2Controls[] = {
    {"Level", 0.5f},
    {"Fuzz",  0.5f},
};
// The second clipper follows Fuzz too, from -5 dB at 0 to 14.5 dB at 1. The high pass at 31 Hz
// must stay in front of it, to remove the offset of the shifted one.
constexpr Stage kFuzzBasic2[] = {
    onePoleHighPass(20),
    onePoleLowPass(map("Fuzz", fuzzHighCut<3000>)),
    up(), antiAlias(), shiftedClipper(map("Fuzz", shiftedDrive)), antiAlias(), down(),
    onePoleHighPass(31),
    diodes(map("Fuzz", saturation), 1, &kSaturation),
    taper(0, "Level"),
};

}  // namespace

constexpr CircuitDesign fxFuzz =             {kFuzzControls,      kFuzz};
constexpr CircuitDesign fxFuzzBasic =        {kFuzzBasicControls, kFuzzBasic};
constexpr CircuitDesign fxFuzzBasicVantle2 = {kFuzzBasic2Controls, kFuzzBasic2};
// Its rows come from driveParts.h, so a change there can reach other pedals.
constexpr CircuitDesign fxHarmonixBigMuff =  {kBigMuffControls,      kBigMuff};
constexpr CircuitDesign fxRMOctaviaClassic = {kOctaviaControls,   kOctavia};
