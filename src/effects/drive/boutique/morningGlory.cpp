#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"
#include "effects/frame/rows.h"

// Little gain and no hump in the middle: the guitar's own sound, with an edge on the attack.
using namespace stage;
// clang-format off

namespace {

constexpr ParamRow kControls[] = {
    {"Drive", 0.5f},
    {"Tone",  0.5f},
    {"Level", 0.6f},
    switchRow("Gain",       0.0f, lowHigh).withNames(),
    switchRow("Bright Cut", 0.0f),
};
constexpr Stage kStages[] = {
    onePoleHighPass(45),
    gain(pick("Gain", aboveHalf, 2.8, 1)),
    lowShelf(range("Drive", 0, -4), 160, 3),
    up(), antiAlias(), softKnee(map("Drive", sweep<8, 32>), 0.15, 0, map("Drive", sweep<0, -10>)), antiAlias(), down(),
    dcBlock(20),
    peak(4, 3200, 0.9),
    highShelf(range("Tone", -9, 6), 2200, 2.5),
    lowPass(pick("Bright Cut", aboveHalf, 3000, 6500), 0.6),
    taper(0, "Level"),
    gain(1.1),
};

}  // namespace

constexpr CircuitDesign FxJHSMorningGloryV4 = {kControls, kStages};
