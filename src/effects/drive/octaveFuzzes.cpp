#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"
#include "effects/frame/rows.h"

// Fuzzes with an octave above the note, from the pitch engine or from a rectifier.
using namespace stage;
// clang-format off

namespace {

constexpr ParamRow kFuzzFactoryControls[] = {
    {"Level",  0.6f},
    {"Drive",  0.6f},
    {"Tone",   0.5f},
    {"Mix",    1.0f},
    {"Octave", 0.5f},
};
constexpr Stage kOctaveVoice[] = {octaveUp(), gain(4), highPass(150, 0.7), lowPass(3000, 0.7)};
constexpr Stage kNoteAndOctave[] = {path(0.5), path(range("Octave", 0, 0.5), kOctaveVoice)};
constexpr Stage kOctaveFuzz[] = {
    onePoleHighPass(20),
    knob("Drive", &kFuzzGain),
    paths(kNoteAndOctave),
    up(), antiAlias(), steepClipper(), antiAlias(), down(),
    onePoleHighPass(60),
    onePoleLowPass(3000),
    highShelf(range("Tone", -12, 0), 1500, 0.7),
};
constexpr Stage kCleanAndFuzz[] = {path(range("Mix", 1, 0)), path("Mix", kOctaveFuzz)};
constexpr Stage kFuzzFactory[] = {
    paths(kCleanAndFuzz),
    taper(0, "Level"),
    gain(0.3),
};

// A rectifier doubles a sine, but of a wave with overtones it leaves much of the note. So the
// overtones are taken away in front of it, and the clipper behind it makes new ones.
constexpr Stage kOctavia[] = {
    onePoleHighPass(30),
    onePoleLowPass(70),
    onePoleLowPass(160),
    gain(map("Drive", sweep<28, 64>)),
    up(), antiAlias(),
    roundClipper(12, 12), rectifier(), highPass(190, 0.7), roundClipper(0.5, 0.5),
    antiAlias(), down(),
    highPass(140, 0.55),
    highPass(140, 1.3),
    highShelf(range("Tone", -4, 14), 1200, 2.5),
    onePoleLowPass(5000),
    taper(0, "Level"),
    gain(0.83),
};

constexpr ParamRow kBrassControls[] = {
    {"Brass",       0.6f},
    {"Sensitivity", 0.5f},
    {"Bass",        0.7f},
    switchRow("Filter", 0.0f, lowHigh).withNames(),
};
constexpr Stage kBrass[] = {
    onePoleHighPass(40),
    onePoleLowPass(900),
    gain(map("Sensitivity", sweep<12, 52>)),
    up(), antiAlias(), rectifier(), onePoleHighPass(60), roundClipper(1, 1), antiAlias(), down(),
    highPass(260, 0.7),
    bandPass(pick("Filter", aboveHalf, 1700, 750), 1.3),
    gain(0.66),
};
float cleanBass(float knob) { return 2.6f * tapered(knob); }
constexpr Stage kBrassAndBass[] = {path(map("Brass", tapered), kBrass), path(map("Bass", cleanBass))};
constexpr Stage kBrassMaster[] = {paths(kBrassAndBass)};

}  // namespace

constexpr CircuitDesign fxZvexFuzzFactory = {kFuzzFactoryControls, kFuzzFactory};
constexpr CircuitDesign fxRMOctavia =       {kDriveToneLevel,      kOctavia};
constexpr CircuitDesign fxBrassMaster =     {kBrassControls,       kBrassMaster};
