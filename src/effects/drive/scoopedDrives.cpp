/*
 * Describes distortion and fuzz pedals as knob tables and stage chains. In these chains the sound
 * is filtered, driven into one or two clippers at a raised sample rate, brought back down and
 * split into parallel paths, whose sum makes the tone. kScoop supplies that split with a pair of
 * corners for each pedal.
 */
#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Tone blends a low-pass and a high-pass. The further their corners lie apart, the deeper the hole
// that they leave in the middle.
using namespace stage;
// clang-format off

namespace {

// Being templates, these give each corner frequency a constant array of its own, which a path can
// refer to.
template <int hz> constexpr Stage kLows[] = {onePoleLowPass(hz)};
template <int hz> constexpr Stage kHighs[] = {onePoleHighPass(hz)};
// The two gains cross over: Tone 0 gives 1 for the lows and 0.06 for the highs, 1 the reverse, and
// 0.5 gives 0.53 for both. Neither side goes silent.
template <int lowHz, int highHz>
constexpr Stage kScoop[] = {
    path(range("Tone", 1, 0.06), kLows<lowHz>),
    path(range("Tone", 0.06, 1), kHighs<highHz>),
};

constexpr ParamRow kDsOneControls[] = {
    {"Tone",       0.5f},
    {"Level",      0.6f},
    {"Distortion", 0.6f},
};
constexpr Stage kDsOne[] = {
    onePoleHighPass(380),
    gain(map("Distortion", sweep<18, 56>)),
    up(), antiAlias(), softKnee(1), antiAlias(), down(),
    dcBlock(70),
    paths(kScoop<235, 1500>),
    lowPass(7500, 0.7),
    taper(0, "Level"),
    gain(1.2),
};
// The gain into the first clipper is fixed, and Distortion drives just the second. The high-pass
// between them takes away any offset of the first, which would otherwise shift the working point
// of the second.
constexpr Stage kDsOne2[] = {
    onePoleHighPass(110),
    gain(16),
    up(), antiAlias(),
    roundClipper(0.6, 8), onePoleHighPass(70), softKnee(map("Distortion", sweep<-6, 32>)),
    antiAlias(), down(),
    dcBlock(25),
    paths(kScoop<235, 1500>),
    lowShelf(3, 160, 3),
    lowPass(6500, 0.7),
    taper(0, "Level"),
    gain(0.92),
};

// Low-passes before, between and behind the two clippers take the rasp away.
constexpr Stage kSmoothMuff[] = {
    onePoleHighPass(110),
    onePoleLowPass(1700),
    gain(map("Sustain", sweep<12, 54>)),
    up(), antiAlias(),
    roundClipper(1, 1), onePoleHighPass(90), onePoleLowPass(1500), gain(14), roundClipper(1, 1),
    antiAlias(), down(),
    dcBlock(30),
    paths(kScoop<520, 1100>),
    lowPass(3600, 0.55),
    taper(0, "Level"),
    gain(0.81),
};
// The corners 340 and 2000 lie further apart than the 520 and 1100 above, so the hole is deeper.
// The cut at 850 deepens it further, close to their geometric middle of about 825.
constexpr Stage kRoughMuff[] = {
    onePoleHighPass(70),
    gain(map("Sustain", sweep<4, 44>)),
    up(), antiAlias(),
    roundClipper(0.8, 1.3), onePoleHighPass(150), softKnee(12, 0.2),
    antiAlias(), down(),
    dcBlock(30),
    paths(kScoop<340, 2000>),
    peak(-6, 850, 0.8),
    lowPass(6000, 0.7),
    taper(0, "Level"),
    gain(1.2),
};

constexpr ParamRow kBassMuffControls[] = {
    {"Level",   0.5f},
    {"Tone",    0.5f},
    {"Sustain", 0.6f},
    {"Blend",   0.35f},
};
// The lowest octave goes round the clippers, so that it stays firm at any Sustain.
constexpr Stage kBassFuzz[] = {
    onePoleHighPass(80),
    onePoleLowPass(1400),
    gain(map("Sustain", sweep<6, 44>)),
    up(), antiAlias(), roundClipper(1, 1), onePoleLowPass(2200), gain(6), roundClipper(1, 1), antiAlias(), down(),
    highPass(90, 0.55),
    highPass(90, 1.3),
    paths(kScoop<450, 900>),
    lowPass(2800, 0.7),
    gain(0.85),
};
// The clean path can be much louder than the fuzz path's gain of 1: a taper of 0.5 gives 6.
float cleanGain(float knob) { return 12.0f * tapered(knob); }
// The three paths take the same input and are added. kBassFuzz ends its lows with two high-passes
// at 90, where kLows<90> takes over, so these corners should move together.
constexpr Stage kBassMuffPaths[] = {path(1, kBassFuzz), path(3, kLows<90>), path(map("Blend", cleanGain))};
// Level follows the sum, so it leaves the balance of the paths alone.
constexpr Stage kBassMuff[] = {paths(kBassMuffPaths), taper(0, "Level")};

}  // namespace

constexpr CircuitDesign FxDsOne =                  {kDsOneControls,    kDsOne};
constexpr CircuitDesign FxDsOneVantle2 =           {kDsOneControls,    kDsOne2};
constexpr CircuitDesign fxHarmonixBigMuffVantle2 = {kBigMuffControls,  kSmoothMuff};
constexpr CircuitDesign fxBigMuff =                {kBigMuffControls,  kRoughMuff};
constexpr CircuitDesign fxBassBigMuff =            {kBassMuffControls, kBassMuff};
