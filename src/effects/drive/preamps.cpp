/*
 * Describes preamp pedals as knob tables and stage chains, read in the order the sound takes. The
 * first three keep a copy of the sound with keepDry, distort the rest and bring the copy back with
 * mix, whose two gains are for the processed sound and for the copy. The last one keeps no copy
 * and shapes the sound before and behind two clippers instead.
 */
#include "effects/drive/driveDesigns.h"
#include "effects/drive/driveParts.h"

// Pedals that leave some of the clean sound in: for a desk instead of an amplifier, and for basses.
using namespace stage;
// clang-format off

namespace {

constexpr GainKnobTable kPresence = {{
    {0.05213379, 0.26213378, 0.26213378, 150, 3070},
    {0.05777899, 0.309779,   0.309779,   180, 3000},
    {0.05177431, 0.38777432, 0.40177432, 240, 2370},
    {0.06148416, 0.53748417, 0.56548417, 350, 2500},
    {0.05876003, 0.92676,    1,          650, 1360},
}};
constexpr DiodeShape kSoftDiodes = {0, 2.586685, -0.7319134, 0.012284464, 2.69229, -0.8542217};

constexpr ParamRow kPreampControls[] = {
    ParamRow{"Level",    0.6f}.startingAt(0.16f),
    {"Blend",    0.6f},
    {"Treble",   0.6f},
    {"Bass",     0.6f},
    {"Drive",    0.6f},
    {"Presence", 0.4f},
};
// keepDry comes first, so the copy has none of the filtering below. It is used twice: in
// kBehindClipper and again at Blend. Both mixes stand behind down(), because the copy was taken at
// the normal sample rate.
constexpr Stage kBeforeClipper[] = {
    keepDry(),
    onePoleHighPass(72),
    lowShelf(-10, 300, 4),
    bandPass(716, 1),
};
// The clipped sound had its lows cut by 10 dB in front and gets 16 dB here, a net 6 dB more. The
// copy is mixed in before this shelf, so its lows gain the full 16 dB.
constexpr Stage kBehindClipper[] = {
    dcPole(0.998),
    mix(1, 1),
    lowShelf(16, 300, 4),
    lowPass(2224, 1),
    lowPass(2800, 0.7),
    peak(-10.8, 424, 0.53),
};
// At Blend 0.6 the output is 0.6 of the processed sound and 0.4 of the copy. Level reaches a gain
// of 1 at half way.
constexpr Stage kSansamp[] = {
    row(kBeforeClipper),
    knob("Presence", &kPresence),
    taper(1, "Drive"),
    up(), diodes(2, 2.5, &kSoftDiodes), antiAlias(), down(),
    row(kBehindClipper),
    tone(Tonestack::Sansamp, "Bass", 0.5, "Treble"),
    mix("Blend", range("Blend", 1, 0)),
    onePoleHighPass(60),
    gain(range("Level", 0, 2)),
};
// This differs from kSansamp just by the antiAlias in front of the diodes, so a change meant for
// both has to be made twice.
constexpr Stage kBassDI[] = {
    row(kBeforeClipper),
    knob("Presence", &kPresence),
    taper(1, "Drive"),
    up(), antiAlias(), diodes(2, 2.5, &kSoftDiodes), antiAlias(), down(),
    row(kBehindClipper),
    tone(Tonestack::Sansamp, "Bass", 0.5, "Treble"),
    mix("Blend", range("Blend", 1, 0)),
    onePoleHighPass(60),
    gain(range("Level", 0, 2)),
};

// Runs from -14 to 14 dB with 0 dB in the middle; the starting position 0.28 gives -6.16 dB.
float bassLevel(float knob) { return dbToGain(28.0f * knob - 14.0f); }
// The fixed 1750 is where the formula ends with a taper of 1: 1625 + 125. A knob at or beyond 1
// stays there.
float lowCutHz(float knob) { return knob < 1.0f ? 1625.0f * tapered(knob) + 125.0f : 1750.0f; }
float highCutHz(float knob) { return 9940.0f * knob + 60.0f; }
template <float (*hz)(float)>
std::wstring cutText(float knob) { return text::plainHertz(hz(knob)); }

// The cut knobs start fully open, and their text comes from the same functions that set the
// filters, so a changed range shows up in both.
constexpr ParamRow kBassDeluxeControls[] = {
    {"Blend",    0.6f},
    ParamRow{"Level",    0.5f, Control::CentredKnob}.startingAt(0.28f),
    {"Tone",     0.5f},
    {"Drive",    0.6f},
    {"Gate",     0.5f},
    ParamRow{"Low Cut",  0.0f}.shownAs(cutText<lowCutHz>),
    ParamRow{"High Cut", 1.0f}.shownAs(cutText<highCutHz>),
};
// The gate and both cuts stand behind keepDry and leave the copy alone. At Blend 0 just the copy
// is heard, and of the other knobs only Level still matters.
constexpr Stage kBassDeluxe[] = {
    keepDry(),
    gate(range("Gate", 0, 0.03)),
    lowPass(map("High Cut", highCutHz), 0.7),
    highPass(map("Low Cut", lowCutHz), 0.7),
    taper(0, "Drive"),
    up(), diodes(1), antiAlias(), down(),
    dcPole(0.997),
    knob("Tone", &kScoopTone),
    mix("Blend", range("Blend", 1, 0)),
    gain(map("Level", bassLevel)),
};

// The limits in the texts of Low and High repeat those of their shelves in kPSA1 and must change
// with them. The middle of the other bands is not flat: at 0.5, Buzz gives -1 dB, Punch 1 dB and
// Crunch 4 dB.
constexpr ParamRow kPSA1Controls[] = {
    {"Preamp", 0.5f},
    {"Buzz",   0.5f, Control::CentredKnob},
    {"Punch",  0.5f, Control::CentredKnob},
    {"Crunch", 0.5f, Control::CentredKnob},
    {"Drive",  0.5f},
    centredRow("Low", text::decibels<-12, 12>),
    centredRow("High", text::decibels<-12, 12>),
    {"Level",  0.6f},
};
// Three bands decide what drives the preamp; a power stage and a speaker's roll-off follow.
constexpr Stage kPSA1[] = {
    onePoleHighPass(90),
    gain(map("Preamp", sweep<2, 36>)),
    lowShelf(range("Buzz", -14, 12), 220, 3),
    peak(range("Punch", -12, 14), 750, 0.7),
    highShelf(range("Crunch", -10, 18), 2000, 3),
    up(), antiAlias(),
    roundClipper(1, 1.4), onePoleHighPass(40), gain(map("Drive", sweep<-4, 20>)), roundClipper(1, 1),
    antiAlias(), down(),
    highPass(75, 1.1),
    peak(-4, 480, 0.8),
    lowPass(4200, 1.4),
    lowPass(5200, 0.6),
    lowShelf(range("Low", -12, 12), 160, 3),
    highShelf(range("High", -12, 12), 2500, 3),
    taper(0, "Level"),
    gain(0.65),
};

}  // namespace

constexpr CircuitDesign fxSansamp =     {kPreampControls,     kSansamp};
constexpr CircuitDesign fxBassDIDrive = {kPreampControls,     kBassDI};
constexpr CircuitDesign fxBassDeluxe =  {kBassDeluxeControls, kBassDeluxe};
constexpr CircuitDesign fxPSA1 =        {kPSA1Controls,       kPSA1};
