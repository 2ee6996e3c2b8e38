#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Drive, Tone and Level, from a warm overdrive to a wall of fuzz. What is cut in front of the
// clipper decides how tight a pedal is, and the gain how long it holds a note.
using namespace stage;
// clang-format off

namespace {

constexpr Stage kVoodooBlues[] = {
    onePoleHighPass(70),
    gain(map("Drive", sweep<6, 30>)),
    up(), antiAlias(), roundClipper(1, 1.25), antiAlias(), down(),
    dcBlock(20),
    peak(2.5, 280, 0.6),
    onePoleLowPass(map("Tone", octaves<700, 4500>)),
    gain(map("Drive", sweep<0, -10>)),
    taper(0, "Level"),
    gain(1.3),
};

// One diode against two, and a bias that moves with the playing: even harmonics at any level.
constexpr Stage kBrannt[] = {
    onePoleHighPass(320),
    gain(map("Drive", sweep<12, 44>)),
    up(), antiAlias(), biasShift(1, 0.6), roundClipper(0.7, 1.6), antiAlias(), down(),
    dcBlock(30),
    peak(6, 260, 0.9),
    onePoleLowPass(2600),
    highShelf(range("Tone", -11, 7), 1600, 2.5),
    taper(0, "Level"),
    gain(0.36),
};

// Some of the clean sound stays beside the clipper, so that a harder stroke is still louder.
constexpr Stage kVoodoo1[] = {
    onePoleHighPass(35),
    highShelf(6, 1500, 2),
    gain(map("Drive", sweep<10, 40>)),
    up(), antiAlias(), keepDry(), roundClipper(1, 1), mix(1, map("Drive", sweep<-16, -32>)), antiAlias(), down(),
    dcBlock(15),
    lowShelf(4.5, 140, 3),
    peak(-2, 700, 0.5),
    highShelf(range("Tone", -8, 8), 2500, 2.5),
    lowPass(9000, 0.6),
    taper(0, "Level"),
    gain(0.46),
};

constexpr Stage kVoodooAxe[] = {
    onePoleHighPass(140),
    peak(7, 800, 0.7),
    gain(map("Drive", sweep<14, 48>)),
    up(), antiAlias(), roundClipper(1.6, 2.6), softKnee(1.5, -0.2), antiAlias(), down(),
    dcBlock(60),
    peak(7, 1050, 0.8),
    lowPass(map("Tone", octaves<1600, 7000>), 0.65),
    taper(0, "Level"),
    gain(0.19),
};

// The bias only moves when it is played hard: with the guitar turned down it is clean and glassy.
constexpr Stage kAxis[] = {
    onePoleHighPass(420),
    gain(map("Drive", sweep<14, 46>)),
    up(), antiAlias(), softKnee(1, 0.45), antiAlias(), down(),
    onePoleHighPass(130),
    peak(3, 3000, 0.7),
    lowPass(map("Tone", octaves<2200, 10000>), 0.6),
    taper(0, "Level"),
    gain(0.39),
};

constexpr Stage kSpitfire[] = {
    onePoleHighPass(40),
    onePoleLowPass(1800),
    gain(map("Drive", sweep<16, 54>)),
    up(), antiAlias(), roundClipper(1, 1.5), onePoleHighPass(30), softKnee(5, 0.25), antiAlias(), down(),
    dcBlock(25),
    lowShelf(8, 330, 3),
    onePoleLowPass(map("Tone", octaves<900, 7000>)),
    lowPass(4200, 0.8),
    taper(0, "Level"),
    gain(0.16),
};

constexpr Stage kDistortionBasic[] = {
    onePoleHighPass(60),
    gain(map("Drive", sweep<14, 50>)),
    up(), antiAlias(), softKnee(1), antiAlias(), down(),
    dcBlock(20),
    lowPass(map("Tone", octaves<2000, 12000>), 0.55),
    taper(0, "Level"),
    gain(0.33),
};

}  // namespace

constexpr CircuitDesign fxRMVoodooBlues =   {kDriveToneLevel, kVoodooBlues};
constexpr CircuitDesign fxOverdriveBrannt = {kDriveToneLevel, kBrannt};
constexpr CircuitDesign fxRMVoodoo1 =       {kDriveToneLevel, kVoodoo1};
constexpr CircuitDesign fxRMVoodooAxe =     {kDriveToneLevel, kVoodooAxe};
constexpr CircuitDesign fxRMAxis =          {kDriveToneLevel, kAxis};
constexpr CircuitDesign fxRMSpitfire =      {kDriveToneLevel, kSpitfire};
constexpr CircuitDesign fxDistortionBasic = {kDriveToneLevel, kDistortionBasic};
