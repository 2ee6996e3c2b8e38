#include "effects/families.h"
#include "effects/pitch/guitar/fxGuitarModeling.h"
#include "effects/pitch/units.h"

namespace {

constexpr StartValue kInPlay[] = {{fxGuitarModeling::Status, fxGuitarModeling::kPlayValue}};

// clang-format off
constexpr EffectEntry
    kGlide =       {"Ulvo2.DigitechWhammy",  makeDigitechWhammy, "MOD", "Sky Hook",     "Pitch pedal, smooth and glassy",     "pitch sweep"},
    kOctaver =     {"Ulvo2.Octaver",         makeOctaver,        "MOD", "Up and Under", "Octaver for chords, up and down",    "octave pair"},
    kBassOctaver = {"Ulvo2.BassOctaver",     makeBassOctaver,    "MOD", "Deep Water",   "Octaver for bass, clean and deep",   "octave below"},
    kPolyOctaver = {"Ulvo2.POG2PolyOctaver", makePolyOctaver,    "MOD", "Pipe Loft",    "Octaver with five voices, an organ", "octave stack"};

constexpr EffectEntry kEffects[] = {
    kGlide,       alsoAs("VANTLE.DigitechWhammy", kGlide),
    kOctaver,     alsoAs("VANTLE.Octaver", kOctaver),
    kBassOctaver, alsoAs("VANTLE.BassOctaver", kBassOctaver),
    kPolyOctaver, alsoAs("VANTLE.POG2PolyOctaver", kPolyOctaver),
    {"Whammy",                makeWhammy,          "MOD", "Dive Bomb",   "Pitch pedal, three octaves deep",   "pitch dive"},
    {"Ulvo2.DelayHarmonizer", makeDelayHarmonizer, "MOD", "Four Voices", "Harmonizer in a key, with echoes",  "harmony"},
    {"Octave",                makeOctave,          "MOD", "Cellar",      "Octave divider, growls two below",  "divider"},
    {"BassOctaveEBS",         makeBassOctave,      "MOD", "Sub Floor",   "Octave divider for bass, round",    "divider round"},
    {"Ulvo2.GuitarSynth",     makeGuitarSynth,     "MOD", "Three Waves", "Synth that follows single notes",   "synth"},
    startingWith(kInPlay, {"Ulvo2.GuitarModeling",       make<fxGuitarModeling, kThoroughAnalysis>, "MOD", "Other Guitar", "Guitar modelling, learns seven frets", "guitar body"}),
    startingWith(kInPlay, {"Ulvo2.GuitarModelingSimple", make<fxGuitarModeling, kQuickAnalysis>,    "MOD", "Quick Guitar", "Guitar modelling, learns four frets",  "guitar string"}),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> pitchEffects() { return kEffects; }
