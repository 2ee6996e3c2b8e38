/*
 * Describes the band equalisers as tables: rows of controls, and the stages that the sound passes
 * in turn. A stage finds its knob by the label of the row, so both must be spelt alike. The texts
 * work out their numbers on their own, apart from the stages, so a range changed in one place has
 * to be changed in the other. At the end, each design pairs one table of controls with one of
 * stages.
 */
#include "effects/eq/equalisers/bandEqualisers.h"

#include "dsp/math/gain.h"
#include "effects/eq/equalisers/bandRows.h"

// Shelves at the ends, bells between, one after the other.
using namespace stage;
// clang-format off

namespace {

// Starts in the middle, which is 0 dB for a range from -15 to 15.
constexpr ParamRow fader(const char* label, ParamText given = text::signedDecibels<15>) {
    return {label, 0.5f, Control::Fader, text::signedDecibels<15>, given};
}

// Ten bands

std::wstring lowCutText(float value) {
    // Must match the range of the Low Cut stage, 2 to 500 Hz. The start at 0.01 gives 6.98 Hz.
    const float hz = 498.0f * value + 2.0f;
    // Fewer decimals as the number grows: 6.98Hz, 51.8Hz, 251Hz.
    return formatWide(hz < 10.0f ? L"%1.2fHz" : hz < 100.0f ? L"%1.1fHz" : L"%1.0fHz", hz);
}
std::wstring highCutText(float value) {
    // Must match the range of the High Cut stage, 5000 to 30000 Hz. The start at 0.99 gives 29750
    // Hz.
    const float hz = 25000.0f * value + 5000.0f;
    return formatWide(hz < 10000.0f ? L"%1.1fHz" : L"%1.0fHz", hz);
}
// From -12 to 12 dB; the middle gives a gain of 1.
float eq10Volume(float knob) { return dbToGain(24.0f * knob - 12.0f); }

constexpr ParamRow kEQ10Controls[] = {
    fader("30"), fader("60"), fader("120"), fader("250"), fader("500"),
    fader("1k"), fader("2k"), fader("4k"), fader("8k"), fader("16k"),
    {"Volume",   0.5f,  Control::CentredKnob, text::signedDecibels<12>, text::signedDecibels<12>},
    {"Low Cut",  0.01f, Control::Knob, lowCutText, lowCutText},
    {"High Cut", 0.99f, Control::Knob, highCutText, highCutText},
};
// The stages follow one another, so the decibels of neighbours add up where their bands overlap.
// The two cuts have no off position: at their ends they only move to the edges of hearing or
// beyond.
constexpr Stage kEQ10[] = {
    lowShelf(range("30", -15, 15), 30, 0.7),
    peak(range("60", -15, 15), 60, 0.7),
    peak(range("120", -15, 15), 120, 0.7),
    peak(range("250", -15, 15), 250, 0.7),
    peak(range("500", -15, 15), 500, 0.7),
    peak(range("1k", -15, 15), 1000, 0.7),
    peak(range("2k", -15, 15), 2000, 0.7),
    peak(range("4k", -15, 15), 4000, 0.7),
    peak(range("8k", -15, 15), 8000, 0.7),
    highShelf(range("16k", -15, 15), 16000, 0.7),
    onePoleHighPass(range("Low Cut", 2, 500)),
    onePoleLowPass(range("High Cut", 5000, 30000)),
    gain(map("Volume", eq10Volume)),
};

// Four bands

constexpr ParamRow kEQ4Controls[] = {
    fader("150", text::decibels<-15, 15>),
    fader("400", text::decibels<-15, 15>),
    fader("1.5k", text::decibels<-15, 15>),
    fader("3k", text::decibels<-15, 15>),
};
// The outer faders move all that lies well below 150 Hz or well above 3 kHz, not just a band
// around them.
constexpr Stage kEQ4[] = {
    lowShelf(range("150", -15, 15), 150, 0.7),
    peak(range("400", -15, 15), 400, 0.7),
    peak(range("1.5k", -15, 15), 1500, 0.7),
    highShelf(range("3k", -15, 15), 3000, 0.7),
};

// Six bands

float eq6Level(float knob) { return dbToGain(30.0f * knob - 15.0f); }

// One text for both tables below, whose faders all span 30 dB.
constexpr ParamText kFifteen = text::decibels<-15, 15>;
constexpr ParamRow kEQ6Controls[] = {
    fader("100", kFifteen), fader("200", kFifteen), fader("400", kFifteen), fader("800", kFifteen),
    fader("1.6k", kFifteen), fader("3.2k", kFifteen), fader("Level", kFifteen),
};
// Bells only, without shelves, so far below 100 Hz and far above 3.2 kHz the faders change little.
// Level then moves everything by -15 to 15 dB.
constexpr Stage kEQ6[] = {
    peak(range("100", -15, 15), 100, 0.7),
    peak(range("200", -15, 15), 200, 0.7),
    peak(range("400", -15, 15), 400, 0.7),
    peak(range("800", -15, 15), 800, 0.7),
    peak(range("1.6k", -15, 15), 1600, 0.7),
    peak(range("3.2k", -15, 15), 3200, 0.7),
    gain(map("Level", eq6Level)),
};

// For basses

constexpr ParamRow bassFader(const char* label) { return {label, 0.5f, Control::Fader, kFifteen, kFifteen}; }
constexpr ParamRow kBassControls[] = {
    bassFader("50"), bassFader("120"), bassFader("400"), bassFader("500"), bassFader("800"),
    bassFader("4.5k"), bassFader("10k"),
};
// 400 and 500 Hz lie so close that their bells nearly coincide: with both faders at the top, the
// boost between them comes close to 30 dB.
constexpr Stage kBass[] = {
    lowShelf(range("50", -15, 15), 50, 4),
    peak(range("120", -15, 15), 120, 0.7),
    peak(range("400", -15, 15), 400, 0.7),
    peak(range("500", -15, 15), 500, 0.7),
    peak(range("800", -15, 15), 800, 0.7),
    peak(range("4.5k", -15, 15), 4500, 0.7),
    highShelf(range("10k", -15, 15), 10000, 4),
};

constexpr ParamRow kHighPassControls[] = {
    {"Cut-off", 0.6f, Control::Knob, text::wholeHertz<35, 200>},
    ParamRow{"Level", 0.5f}.startingAt(0.7f),
};
// The last stage takes a plain factor, not decibels: 2 raises the output by 6 dB.
constexpr Stage kHighPass[] = {highPass(range("Cut-off", 35, 200), 0.7), taper(0, "Level"), gain(2)};

// For acoustic guitars

float acousticVolume(float knob) { return dbToGain(36.0f * knob - 18.0f); }

// The numbers in the texts repeat the ranges of the stages below, for gains and frequencies alike.
constexpr ParamRow kAcousticControls[] = {
    centre("Bass",     text::decibels<-12, 12>),
    centre("Low Mid",  text::decibels<-12, 12>),
    centre("High Mid", text::decibels<-12, 12>),
    centre("Treble",   text::decibels<-12, 12>),
    centre("Volume",   text::decibels<-18, 18>),
    {"Low Freq",  0.5f, Control::Knob, text::wholeHertz<100, 500>},
    {"High Freq", 0.5f, Control::Knob, text::wholeHertz<500, 2500>},
};
// Two of the bells take their frequency from a knob as well as their gain. Their ranges meet at
// 500 Hz, so the mids can be placed side by side but never cross.
constexpr Stage kAcoustic[] = {
    lowShelf(range("Bass", -12, 12), 90, 4),
    peak(range("Low Mid", -12, 12), range("Low Freq", 100, 500), 0.7),
    peak(range("High Mid", -12, 12), range("High Freq", 500, 2500), 0.7),
    highShelf(range("Treble", -12, 12), 3000, 4),
    gain(map("Volume", acousticVolume)),
};

// Before an amplifier, or behind it

std::wstring middleText(float value) { return formatWide(L"%1.1fHz", 7500.0f * value + 500.0f); }

constexpr ParamRow kPostControls[] = {
    centre("Low",  text::decibels<-15, 15>),
    centre("Mid",  text::decibels<-15, 15>),
    {"Mid Freq", 0.5f, Control::Knob, middleText},
    centre("High", text::decibels<-15, 15>),
};
// Mid Freq spans 500 to 8000 Hz, as middleText works it out: 4250 Hz in the middle.
constexpr Stage kPost[] = {
    lowShelf(range("Low", -15, 15), 100, 4),
    peak(range("Mid", -15, 15), range("Mid Freq", 500, 8000), 1),
    highShelf(range("High", -15, 15), 4000, 4),
};

}  // namespace

// These are constexpr, yet other sources can use them, because the included header declares them
// extern.
constexpr CircuitDesign FxEQ10 =       {kEQ10Controls,     kEQ10};
constexpr CircuitDesign FxEQ4 =        {kEQ4Controls,      kEQ4};
constexpr CircuitDesign fxAcousticEQ = {kAcousticControls, kAcoustic};
constexpr CircuitDesign FxPostEQ =     {kPostControls,     kPost};
// Shares both tables with FxPostEQ, so a change to either table alters both effects.
constexpr CircuitDesign FxPreEQ =      {kPostControls,     kPost};
constexpr CircuitDesign FxEQ6 =        {kEQ6Controls,      kEQ6};
constexpr CircuitDesign FxBassEQ =     {kBassControls,     kBass};
constexpr CircuitDesign FxHpfPro =     {kHighPassControls, kHighPass};
