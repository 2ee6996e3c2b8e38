#include "effects/delay/echoColour.h"
#include "effects/delay/pedals/MonoEcho.h"
#include "effects/delay/units.h"
#include "effects/frame/rows.h"

namespace {

using Knob = EchoKnob;

double toOneSecond(float time) { return 0.999 * time + 0.001; }

// clang-format off
constexpr ParamRow kBasicRows[] = {
    knobRow("Time", 0.6f), knobRow("Feedback", 0.6f), knobRow("Level", 0.6f), knobRow("Tone", 0.0f),
    switchRow("Sync", 1.0f, text::offOn),
};
constexpr Knob kBasicKnobs[] = {Knob::Time, Knob::Repeats, Knob::Level, Knob::Tone, Knob::Sync};
constexpr FilterRow kTone[] = {{biquad::highShelf, -18.0f, 1500.0f, 1.0f}};
constexpr EchoUnit FxDelayBasic = {
    .rows = kBasicRows, .knobs = kBasicKnobs, .seconds = toOneSecond, .timeText = fineMsText,
    .colour = kTone,
};

/// Answers about other values as if it had no texts or stops of its own.
constexpr ParamRow plainSwitch(const char* label, float initial, ParamText text, std::span<const float> stops) {
    return {.label = label, .initial = initial, .control = Control::Switch, .text = text, .stops = stops};
}
constexpr float kOffAndCharacter[] = {0.0f, 0.6f};
std::wstring characterText(float value) { return value >= 0.51f ? L"ON" : L"OFF"; }
constexpr ParamRow kYskRows[] = {
    knobRow("Time", 0.6f), knobRow("Feedback", 0.6f), knobRow("Level", 0.6f),
    plainSwitch("Sync", 0.0f, text::onOff, kUnitRange),
    plainSwitch("Character", 0.6f, characterText, kOffAndCharacter),
};
constexpr Knob kYskKnobs[] = {Knob::Time, Knob::Repeats, Knob::Level, Knob::Sync, Knob::Character};
constexpr EchoUnit FxDelayYsk = {
    .rows = kYskRows, .knobs = kYskKnobs,
    .seconds = [](float time) { return 0.1 + 0.9 * audioTaper(time); },
    .tellsTimes = false, .syncsBelow = false, .tempoClears = false,
    .lineSeconds = 6.01f, .leastLine = 265041,
    .glide = 0.001, .leastWobble = 8.82f, .mostWobble = 35.28f, .colour = kEchoColour,
};

constexpr ParamRow kMemoryManRows[] = {
    knobRow("Level", 0.6f), centredRow("Input"), knobRow("Repeats", 0.6f),
    knobRow("Rate", 0.25f), knobRow("Depth", 0.5f), knobRow("Time", 0.6f),
    switchRow("Sync", 1.0f, text::offOn),
};
constexpr Knob kMemoryManKnobs[] = {
    Knob::Level, Knob::Input, Knob::Repeats, Knob::Rate, Knob::Depth, Knob::Time, Knob::Sync,
};
constexpr EchoUnit fxDelayMemoryMan = {
    .rows = kMemoryManRows, .knobs = kMemoryManKnobs, .seconds = toOneSecond, .colour = kEchoColour,
};

constexpr FilterRow kShortColour[] = {
    {biquad::highPass,  0.0f,   100.0f, 1.0f},
    {biquad::peaking,  -4.05f,  251.0f, 1.0f},
    {biquad::peaking,   1.92f,  774.0f, 0.38f},
    {biquad::lowPass,   0.0f,  4000.0f, 1.0f},
};
constexpr ParamRow kDM3Rows[] = {
    knobRow("Time", 0.75f), knobRow("Level", 0.6f), knobRow("Repeats", 0.6f), switchRow("Free Time", 0.0f),
};
constexpr Knob kDM3Knobs[] = {Knob::Time, Knob::Level, Knob::Repeats, Knob::Sync};
constexpr EchoUnit FxDelayDM3 = {
    .rows = kDM3Rows, .knobs = kDM3Knobs,
    .seconds = [](float time) { return 0.28 * audioTaper(time) + 0.02; },
    .tempoClears = false,
    .glide = 0.001, .leastWobble = 8.82f, .mostWobble = 22.05f,
    .mostRepeats = 0.85f, .tapersLevel = true, .loopHighCutHz = 3000.0f, .colour = kShortColour,
};

constexpr EffectEntry
    kClearReturn = {"Ulvo2.Delay",     make<MonoEcho, FxDelayBasic>,     "DLY", "Clear Return", "Delay, clean",           "delay"},
    kOldLetters =  {"Ulvo2.MemoryMan", make<MonoEcho, fxDelayMemoryMan>, "DLY", "Old Letters",  "Delay, analog, swaying", "delay"};

constexpr EffectEntry kEffects[] = {
    kClearReturn, alsoAs("VANTLE.Delay", kClearReturn),
    {"DelayYsk",        make<MonoEcho, FxDelayYsk>, "DLY", "Soft Return",   "Delay, warm",         "delay"},
    kOldLetters, alsoAs("VANTLE.MemoryMan", kOldLetters),
    {"VANTLE.DelayDM3", make<MonoEcho, FxDelayDM3>, "DLY", "Short Letters", "Delay, analog, dark", "delay"},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> monoEchoEffects() { return kEffects; }
