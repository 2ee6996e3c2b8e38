/*
 * Describes seven boosters as constant data: each design pairs a table of controls with a list of
 * stages, which the sound passes through in the order written. A stage finds its control by the
 * label, so a label changed in one place must change in the other.
 */
#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Louder, and at most a little bent. Those with a transistor turn the sound upside down.
using namespace stage;
// clang-format off

namespace {

constexpr ParamRow kBoost[] = {{"Boost", 0.6f}};
// This and the next two keep the single Boost row and change just where it starts.
constexpr auto kTrebleBoost = startingAt(kBoost, "Boost", 0.85f);
constexpr auto kEdgeBoost = startingAt(kBoost, "Boost", 0.25f);
constexpr auto kThinBoost = startingAt(kBoost, "Boost", 0.2f);
// A dcPole on either side of the transistor keeps a constant offset from reaching it and from
// being passed on.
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

// The order differs from that of the stages, which does no harm because they look controls up by
// label.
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
    gain(map("Level", sweep<-12, 12>)),
};

// The clipper runs between up() and down() because it creates new overtones; the second
// antiAlias() has to remove the highest before the rate drops, or they would fold back as false
// tones.
constexpr Stage kTrebleBooster2[] = {
    onePoleHighPass(700),
    peak(4, 2000, 0.7),
    gain(map("Boost", sweep<0, 22>)),
    up(), antiAlias(), roundClipper(0.9, 4), antiAlias(), down(),
    dcBlock(30),
    onePoleLowPass(7500),
    gain(0.67),
};
constexpr Stage kThinBooster[] = {
    highPass(170, 0.6),
    onePoleHighPass(3200),
    gain(map("Boost", sweep<2, 20>)),
    up(), antiAlias(), roundClipper(4, 4), antiAlias(), down(),
    dcBlock(20),
    gain(2.6),
};

constexpr ParamRow kCleanBoost[] = {knobRow("Boost", 0.3f, text::decibels<0, 20>)};
constexpr Stage kCleanBooster[] = {gain(map("Boost", sweep<0, 20>))};

// The borders at 0.25 and 0.75 leave the initial 0.5 well inside Clean.
constexpr bool isFat(float voice) { return voice < 0.25f; }
constexpr bool isMid(float voice) { return voice >= 0.75f; }
std::wstring voiceText(float voice) { return isFat(voice) ? L"Fat" : isMid(voice) ? L"Mid" : L"Clean"; }

constexpr ParamRow kSparkControls[] = {
    {"Gain",   0.4f},
    {"Level",  0.6f},
    centredRow("Bass", text::decibels<-10, 10>),
    centredRow("Treble", text::decibels<-10, 10>),
    choiceRow("Voice", 0.5f, voiceText, kThreeStops).as(Control::SteppedKnob),
};
// Voice lifts the lows or the middle ahead of the clipper, so it also changes what gets bent,
// while Bass and Treble act afterwards. Gain adds up to 24 dB before the clipper and takes back up
// to 10 dB behind it, which leaves quiet sounds 14 dB louder at most.
constexpr Stage kSparkBooster[] = {
    onePoleHighPass(30),
    lowShelf(pick("Voice", isFat, 6, 0), 320, 3),
    peak(pick("Voice", isMid, 7, 0), 850, 0.6),
    gain(map("Gain", sweep<0, 24>)),
    up(), antiAlias(), roundClipper(1.1, 1.4), antiAlias(), down(),
    dcBlock(15),
    highShelf(5.5, 1600, 3),
    lowShelf(range("Bass", -10, 10), 180, 3),
    highShelf(range("Treble", -10, 10), 2500, 3),
    gain(map("Gain", sweep<0, -10>)),
    taper(0, "Level"),
    gain(2.6),
};

}  // namespace

constexpr CircuitDesign FxBooster =          {kBoost,             kBooster};
constexpr CircuitDesign FxTrebleBooster =    {kTrebleBoost,       kTrebleBooster};
constexpr CircuitDesign fxVoxV810ValveTone = {kValveToneControls, kValveTone};
constexpr CircuitDesign FxTrebleBoosterVantle2 = {kEdgeBoost,     kTrebleBooster2};
constexpr CircuitDesign FxBoosterTreble =    {kThinBoost,         kThinBooster};
constexpr CircuitDesign FxBoosterBasic =     {kCleanBoost,        kCleanBooster};
constexpr CircuitDesign fxSparkBooster =     {kSparkControls,     kSparkBooster};
