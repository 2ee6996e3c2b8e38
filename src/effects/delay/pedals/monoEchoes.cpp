/*
 * Describes ten mono delays as constant tables and lists them as effects, all played by MonoEcho.
 * Each unit pairs the rows of its panel with the knobs they turn, and adds a formula for the free
 * delay time, the limits of the line and the repeats, and optionally a colour for the output or a
 * loop function for the recorded sound. MonoEcho calls the loop function again whenever the time
 * or a loop knob changes. The tables have static storage, which matters because each effect keeps
 * a reference to its unit.
 */
#include <cmath>

#include "effects/delay/echoColour.h"
#include "effects/delay/pedals/MonoEcho.h"
#include "effects/families.h"
#include "effects/frame/rows.h"

namespace {

using Knob = EchoKnob;

// Runs from 1 ms to 1 s; the default knob of 0.6 gives 0.6004 s.
double toOneSecond(float time) { return 0.999 * time + 0.001; }

// clang-format off
constexpr ParamRow kBasicRows[] = {
    knobRow("Time", 0.6f), knobRow("Feedback", 0.6f), knobRow("Level", 0.6f), knobRow("Tone", 0.0f),
    kFreeOrSyncRow,
};
// The order must match the rows, because MonoEcho looks up the knob by the parameter's index:
// parameter 1 is labelled Feedback and turns Repeats.
constexpr Knob kBasicKnobs[] = {Knob::Time, Knob::Repeats, Knob::Level, Knob::Tone, Knob::Sync};
constexpr FilterRow kTone[] = {{biquad::highShelf, -18.0f, 1500.0f, 1.0f}};
// With no loop function and no high cut, the repeats are recorded without filtering. The shelf
// works on the output alone, so later echoes get no darker than the first.
constexpr EchoUnit FxDelayBasic = {
    .rows = kBasicRows, .knobs = kBasicKnobs, .seconds = toOneSecond, .timeText = fineMsText,
    .colour = kTone,
};

constexpr float kOffAndCharacter[] = {0.0f, 0.6f};
std::wstring characterText(float value) { return value >= 0.51f ? L"ON" : L"OFF"; }
constexpr ParamRow kYskRows[] = {
    knobRow("Time", 0.6f), knobRow("Feedback", 0.6f), knobRow("Level", 0.6f),
    {"Sync", 0.0f, Control::Switch, text::onOff},
    {.label = "Character", .initial = 0.6f, .control = Control::Switch, .text = characterText, .stops = kOffAndCharacter},
};
constexpr Knob kYskKnobs[] = {Knob::Time, Knob::Repeats, Knob::Level, Knob::Sync, Knob::Character};
// The switch works the other way round from the default: on follows the tempo, and off, its
// initial state, uses the formula for 0.1 s upwards. A tempo change leaps to the new time without
// clearing the line. The wobble of 8.82 to 35.28 samples is 0.2 to 0.8 ms at 44.1 kHz, and
// Character turns it off together with the colour.
constexpr EchoUnit FxDelayYsk = {
    .rows = kYskRows, .knobs = kYskKnobs,
    .seconds = [](float time) { return 0.1 + 0.9 * tapered(time); },
    .tellsTimes = false, .syncsBelow = false, .tempoClears = false,
    .lineSeconds = 6.01f, .leastLine = 265041,
    .glide = 0.001, .leastWobble = 8.82f, .mostWobble = 35.28f, .colour = kEchoColour,
};

constexpr ParamRow kMemoryManRows[] = {
    knobRow("Level", 0.6f), centredRow("Input"), knobRow("Repeats", 0.6f),
    knobRow("Rate", 0.25f), knobRow("Depth", 0.5f), knobRow("Time", 0.6f),
    kFreeOrSyncRow,
};
constexpr Knob kMemoryManKnobs[] = {
    Knob::Level, Knob::Input, Knob::Repeats, Knob::Rate, Knob::Depth, Knob::Time, Knob::Sync,
};
// The default Depth of 0.5 sways the time by up to 1 ms either way, half of MonoEcho's longest
// sway. The colour is fixed, as the panel has neither Tone nor Character.
constexpr EchoUnit fxDelayMemoryMan = {
    .rows = kMemoryManRows, .knobs = kMemoryManKnobs, .seconds = toOneSecond, .colour = kEchoColour,
};

// Four filters fill the colour chain of MonoEcho, which is a FilterChain<4>.
constexpr FilterRow kShortColour[] = {
    {biquad::highPass,  0.0f,   100.0f, 1.0f},
    {biquad::peaking,  -4.05f,  251.0f, 1.0f},
    {biquad::peaking,   1.92f,  774.0f, 0.38f},
    {biquad::lowPass,   0.0f,  4000.0f, 1.0f},
};
// The switch starts at 0, which is below 0.5, so this panel follows the tempo until Free Time is
// turned on.
constexpr ParamRow kDM3Rows[] = {
    knobRow("Time", 0.75f), knobRow("Level", 0.6f), knobRow("Repeats", 0.6f), switchRow("Free Time", 0.0f),
};
constexpr Knob kDM3Knobs[] = {Knob::Time, Knob::Level, Knob::Repeats, Knob::Sync};
// The high cut sits in the feedback path and darkens each repeat further, while the colour is
// applied once to what is heard. Full Repeats feeds back 0.85, so the echoes die away.
constexpr EchoUnit FxDelayDM3 = {
    .rows = kDM3Rows, .knobs = kDM3Knobs,
    .seconds = [](float time) { return 0.28 * tapered(time) + 0.02; },
    .tempoClears = false,
    .glide = 0.001, .leastWobble = 8.82f, .mostWobble = 22.05f,
    .mostRepeats = 0.85f, .tapersLevel = true, .loopHighCutHz = 3000.0f, .colour = kShortColour,
};

// Shares the panel above but adds up to 0.58 s to the shortest time instead of 0.28 s. Its tone is
// made in the loop, so the filtering builds up with each recording.
constexpr EchoUnit FxDelayDM3Vantle2 = {
    .rows = kDM3Rows, .knobs = kDM3Knobs,
    .seconds = [](float time) { return 0.58 * tapered(time) + 0.02; },
    .tempoClears = false, .glide = 0.0002, .tapersLevel = true,
    .loop = [](const LoopKnobs&) {
        // The third filter is left without a design, which ends the chain after two.
        return LoopVoice{.filters = {{{biquad::highPass, 0.0f, 190.0f, 0.6f}, {biquad::lowPass, 0.0f, 4800.0f, 0.7f}}},
                         .ceiling = 0.6f};
    },
};

constexpr ParamRow kMonoRows[] = {
    knobRow("Time", 0.45f), knobRow("Feedback", 0.4f), knobRow("Level", 0.5f), kFreeOrSyncRow,
};
constexpr Knob kMonoKnobs[] = {Knob::Time, Knob::Repeats, Knob::Level, Knob::Sync};
// Squaring the knob gives finer control over short times: 0.45 makes about 0.42 s, and 1 makes 2
// s. There is no clipper in this loop, so the feedback stops at 0.99 to let the echoes decay.
constexpr EchoUnit FxDelayMono = {
    .rows = kMonoRows, .knobs = kMonoKnobs,
    .seconds = [](float time) { return 0.02 + 1.98 * time * time; },
    .mostRepeats = 0.99f,
    .loop = [](const LoopKnobs&) {  // Butterworth, sixth order
        // The three Q values belong together: each is 1 / (2 cos a), for a of 15, 45 and 75
        // degrees. Changing one alone spoils the flat passband.
        return LoopVoice{.filters = {{{biquad::lowPass, 0.0f, 7000.0f, 0.5176f}, {biquad::lowPass, 0.0f, 7000.0f, 0.7071f},
                                      {biquad::lowPass, 0.0f, 7000.0f, 1.9319f}}}};
    },
    .fadesTime = true,
};

// Covers 200 to 4000 Hz in equal ratios, with about 894 Hz in the middle. The panel's text and the
// loop both use it, so the shown frequency is the one that sounds.
float bandHz(float knob) noexcept { return 200.0f * std::pow(20.0f, knob); }
constexpr ParamRow kFilterRows[] = {
    knobRow("Time", 0.4f), knobRow("Feedback", 0.7f), knobRow("Level", 0.7f),
    knobRow("Frequency", 0.5f, [](float knob) { return text::plainHertz(bandHz(knob)); }),
    knobRow("Resonance", 0.3f), kFreeOrSyncRow,
};
constexpr Knob kFilterKnobs[] = {
    Knob::Time, Knob::Repeats, Knob::Level, Knob::Frequency, Knob::Resonance, Knob::Sync,
};
constexpr EchoUnit FxDelayEchoFilt = {
    .rows = kFilterRows, .knobs = kFilterKnobs,
    .seconds = [](float time) { return 0.02 + 0.98 * time; },
    .mostRepeats = 0.99f,
    .loop = [](const LoopKnobs& knobs) {
        // Q runs from 0.4 to 6, and the default resonance of 0.3 gives about 0.9.
        const float q = 0.4f * std::pow(15.0f, knobs.resonance);
        return LoopVoice{.filters = {{{biquad::bandPass, 0.0f, bandHz(knobs.frequency), q}}}};
    },
};

constexpr ParamRow kDM2Rows[] = {knobRow("Time", 0.8f), knobRow("Repeats", 0.45f), knobRow("Level", 0.55f)};
constexpr Knob kDM2Knobs[] = {Knob::Time, Knob::Repeats, Knob::Level};
// With no Sync knob the time stays within 0.02 to 0.33 s, so a line of 0.35 s is enough and needs
// no least length. A Sync knob would call for a longer one.
constexpr EchoUnit FxDelayDM2 = {
    .rows = kDM2Rows, .knobs = kDM2Knobs,
    .seconds = [](float time) { return 0.02 + 0.31 * time; },
    .tempoClears = false, .lineSeconds = 0.35f, .leastLine = 0,
    .mostRepeats = 1.15f,  // it sings by itself
    .loop = [](const LoopKnobs& knobs) {
        // A bucket brigade makes a longer time with a slower clock, and so loses more treble.
        const float hz = std::lerp(4500.0f, 2000.0f, (knobs.seconds - 0.02f) / 0.31f);
        // The default Time of 0.8 makes 0.268 s, which puts the cutoff at 2500 Hz. The two
        // low-pass stages form a fourth-order Butterworth, and the ceiling holds the level when
        // the feedback goes above 1.
        return LoopVoice{.filters = {{{biquad::lowPass, 0.0f, hz, 0.5412f}, {biquad::lowPass, 0.0f, hz, 1.3066f},
                                      {biquad::highPass, 0.0f, 45.0f, 0.6f}}},
                         .ceiling = 0.45f};
    },
};

double oneHeadSeconds(float time) { return 0.06 + 0.64 * time; }
constexpr ParamRow kTapeRows[] = {
    knobRow("Time", 0.45f), knobRow("Sustain", 0.45f), knobRow("Level", 0.55f), kFreeOrSyncRow,
    knobRow("Drive", 0.4f), knobRow("Age", 0.35f),
};
constexpr Knob kTapeKnobs[] = {Knob::Time, Knob::Repeats, Knob::Level, Knob::Sync, Knob::Drive, Knob::Age};
// Takes the first four rows and knobs of the shared tables, so Drive and Age must stay behind
// them.
constexpr EchoUnit fxDelayEchoplex = {
    .rows = std::span(kTapeRows).first<4>(), .knobs = std::span(kTapeKnobs).first<4>(),
    .seconds = oneHeadSeconds, .glide = 0.0002, .mostRepeats = 0.95f,
    .loop = [](const LoopKnobs&) {
        // The shelf acts on every recording: by the third echo the deep bass is down by 15 dB.
        return LoopVoice{.filters = {{{biquad::lowShelf, -5.0f, 260.0f, 2.0f}, {biquad::peaking, 1.2f, 3200.0f, 0.6f},
                                      {biquad::lowPass, 0.0f, 9000.0f, 0.6f}}},
                         .ceiling = 0.8f, .wowMs = 0.35f, .flutterMs = 0.018f};
    },
};
constexpr EchoUnit fxDelayEchoplexVantle2 = {
    .rows = kTapeRows, .knobs = kTapeKnobs,
    .seconds = oneHeadSeconds, .glide = 0.0002, .mostRepeats = 0.9f,
    .loop = [](const LoopKnobs& knobs) {
        // Age lowers the cutoff from 7000 to 1960 Hz and raises the wow from 0.2 to 1.5 ms. Drive
        // lowers the ceiling from 0.9 to 0.153; it must stay above 0, which would mean no clipper.
        return LoopVoice{.filters = {{{biquad::highPass, 0.0f, 60.0f, 0.7f}, {biquad::peaking, 2.0f, 120.0f, 1.0f},
                                      {biquad::lowPass, 0.0f, 7000.0f * std::pow(0.28f, knobs.age), 0.55f}}},
                         .ceiling = 0.9f * std::pow(0.17f, knobs.drive), .bias = 0.2f,
                         .wowMs = 0.2f + 1.3f * knobs.age, .flutterMs = 0.018f};
    },
};

// These two have names of their own because the list below enters each of them twice, under
// different identifiers.
constexpr EffectEntry
    kClearReturn = {"Ulvo2.Delay",     make<MonoEcho, FxDelayBasic>,     Category::DLY, "Clear Return", "Delay, clean",           Figure::Delay},
    kOldLetters =  {"Ulvo2.MemoryMan", make<MonoEcho, fxDelayMemoryMan>, Category::DLY, "Old Letters",  "Delay, analog, swaying", Figure::Delay};

constexpr EffectEntry kEffects[] = {
    kClearReturn, alsoAs("VANTLE.Delay", kClearReturn),
    {"DelayYsk",        make<MonoEcho, FxDelayYsk>, Category::DLY, "Soft Return",   "Delay, warm",         Figure::Delay},
    kOldLetters, alsoAs("VANTLE.MemoryMan", kOldLetters),
    {"VANTLE.DelayDM3", make<MonoEcho, FxDelayDM3>, Category::DLY, "Short Letters", "Delay, analog, dark", Figure::Delay},
    {"Ulvo2.DelayDM3",  make<MonoEcho, FxDelayDM3Vantle2>,      Category::DLY, "Fair Letters", "Delay, analog, bright", Figure::Delay},
    {"VintageDelay",    make<MonoEcho, FxDelayDM2>,             Category::DLY, "Bucket Chain", "Delay, analog, singing", Figure::Delay},
    {"DelayMono",       make<MonoEcho, FxDelayMono>,            Category::DLY, "First Digits", "Delay, early digital",  Figure::Delay},
    {"DelayEchoFilt",   make<MonoEcho, FxDelayEchoFilt>,        Category::DLY, "Keyhole",      "Delay, filtered",       Figure::Delay},
    {"VANTLE.Echoplex", make<MonoEcho, fxDelayEchoplex>,        Category::DLY, "Silver Reel",  "Delay, tape, bright",   Figure::Echo},
    {"Ulvo2.Echoplex",  make<MonoEcho, fxDelayEchoplexVantle2>, Category::DLY, "Amber Reel",   "Delay, tape and tube",  Figure::Echo},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> monoEchoEffects() { return kEffects; }
