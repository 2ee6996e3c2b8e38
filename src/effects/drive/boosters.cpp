#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// One transistor off its centre: louder, a little bent, and upside down.
using namespace stage;
// clang-format off

namespace {

constexpr ParamRow kBoost[] = {{"Boost", 0.6f}};
constexpr Stage kBooster[] = {
    taper(0, "Boost"),
    dcPole(0.997),
    transistor(1.4125376, 0.2),
    dcPole(0.997),
};
constexpr Stage kTrebleBooster[] = {
    onePoleHighPass(1750),
    taper(0, "Boost"),
    dcPole(0.997),
    transistor(1.9952623, 0.2),
    dcPole(0.997),
    onePoleLowPass(5000),
};

float valveLevel(float knob) { return dbToGain(24.0f * knob - 12.0f); }

constexpr ParamRow kValveToneControls[] = {
    {"Level", 0.5f, Control::CentredKnob},
    {"Gain",  0.6f},
    {"Tone",  0.4f},
};
constexpr Stage kValveTone[] = {
    onePoleHighPass(150),
    taper(0, "Gain"),
    dcPole(0.997),
    transistor(1.9952623, 0.2),
    dcPole(0.997),
    onePoleLowPass(range("Tone", 1500, 10000)),
    level(map("Level", valveLevel)),
};

}  // namespace

constexpr CircuitDesign FxBooster =          {kBoost,             kBooster};
constexpr CircuitDesign FxTrebleBooster =    {kBoost,             kTrebleBooster};
constexpr CircuitDesign fxVoxV810ValveTone = {kValveToneControls, kValveTone};
