/*
 * Describes one amplifier as constant data: a list of controls, a chain of stages that the sound
 * passes from top to bottom, and a fixed row of filters for the speaker, joined in one design.
 * Stages name a control by its label, the second string of its row, so renaming "Volume" there
 * means renaming it in the chain too.
 */
#include "effects/amps/ampDesigns.h"
#include "effects/amps/ampKnobs.h"

using namespace stage;
// clang-format off

namespace {

constexpr GainKnobTable kAural = {{
    {0.44, 0.15, 0.56, 35, 1280},
    {0.68, 0.18, 0.84, 35, 1200},
    {0.8,  0.2,  0.95, 35, 1161},
    {0.9,  0.15, 0.99, 35, 1130},
    {0.88, 0.03, 0.98, 35, 1240},
}};
constexpr ParamRow kControls[] = {
    toggle("Transency", "Transparency", 0),
    toggle("Turbo",     "Turbo",        1),
    dial("PreampVol",   "Volume",       0.7).startingAt(0.5),
    dial("Aural",       "Aural",        0.4),
    centred("Bass",     "Bass",         0.6),
    centred("Mid",      "Middle",       0.4),
    dial("MidFreq",     "Mid freq",     0.4).shownAs(middleHzText),
    centred("Treble",   "Treble",       0.6),
};
// Volume and the equaliser stand before pushPull, so a raised knob or band also drives the tubes
// harder. The peak at the end colours only what they give out.
constexpr Stage kChain[] = {
    dcBlock(20),
    knob("Aural", &kAural),
    taper(3, "Volume"),
    highShelf(6, 1200, 2).when("Transparency"),
    lowShelf(6, 200, 2).when("Turbo"),
    peak(range("Bass", -15, 15), 82, 1),
    peak(range("Middle", -15, 15), kMiddleHz, 1),
    peak(range("Treble", -15, 15), 4500, 0.5),
    pushPull(1.9952623, 0.2),
    dcBlock(20),
    peak(4.5, 200, 1.14),
};
constexpr Stage kSpeaker[] = {
    peak(-6, 150, 3),
    peak(-3, 73, 2),
    peak(-6, 500, 1),
    peak(4, 1300, 2),
    lowPass(7170, 0.7),
    peak(-10, 3690, 3),
    peak(3, 2700, 4),
    highPass(80.7, 0.71),
};

}  // namespace

constexpr AmpDesign ampRedhead = {kControls, kChain, row(kSpeaker), 2.5};
