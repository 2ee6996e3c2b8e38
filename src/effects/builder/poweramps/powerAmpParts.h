#pragma once

#include "dsp/math/gain.h"
#include "dsp/math/toInt.h"
#include "effects/builder/BuilderFx.h"
#include "effects/builder/rows.h"
#include "effects/builder/texts.h"

// Driver, power tubes, transformer: what all power amplifiers that players build have in common.

/// How the power tubes stand to each other. The driver's level and their drive suit it.
struct Topology {
    const wchar_t* name;
    float driverDb, driveDb;
    float level;
    bool isPair;
};
enum TopologyKind { SingleEnded, SplitLoad, PushPull, SolidState };
inline constexpr Topology kTopologies[] = {
    {L"Topology: Single Ended", -3, 14, 0.8f, false},
    {L"Topology: Split Load", -5, 12, 1.0f, false},
    {L"Topology: Push Pull", -3, 14, 0.4f, true},
    {L"Topology: Solid State", 1, 1, 1.0f, true},
};

/// What each power tube does to the level and to the two peaks of the speaker.
struct PowerChoice {
    const wchar_t* name;
    int row;  // of kPowerTubes
    float lowDb, highDb;
    float inDb, outDb;
};
inline constexpr PowerChoice kPowerChoices[] = {
    {L"Tube Type: 6L6GB", 2, 0, 0, 0, 0}, {L"Tube Type: 6V6GT", 3, 0, -3, 3, -3},
    {L"Tube Type: EL 34", 1, 3, 3, 3, 0}, {L"Tube Type: EL 84", 0, 0, 3, 3, 0},
    {L"Tube Type: 6550", 4, 0, -1, 3, 0}, {L"Tube Type: KT88", 5, 0, 0, 0, 0},
};
inline constexpr auto kPowerCodes = makeCodes<6>();
constexpr bool isPowerCode(float value) {
    for (const float code : kPowerCodes) {
        if (code == value) return true;
    }
    return false;
}
/// The entry of a code; the first one for what is no code.
constexpr int powerChoiceAt(float value) {
    const int32_t index = toInt(1000.0 * value + 0.5);
    return index >= 0 && index < 6 ? index : 0;
}
/// What is no code shows as a number.
std::wstring powerTubeText(float value);
constexpr ParamRow powerTubeRow(const char* label) {
    return stageList(label, 0.5f, powerTubeText, kPowerCodes);
}

inline constexpr std::array<CodedList, 2> kPowerTube = {{{"Power Tube", isPowerCode}}};
/// The driver of a code; the last one for what is no code.
int anyDriver(float value);

constexpr bool belowHalf(float value) { return value < 0.5f; }
inline constexpr text::TwoTexts kModern = {L"Presence: Modern", L"Presence: Vintage"};
inline constexpr text::TwoTexts kResonate = {L"Resonate: Push", L"Resonate: Normal"};
std::wstring modernBelow(float value);
constexpr ParamRow presenceRow(ParamText text) {
    return stageSwitch("Presence", 0.0f, text).withNames();
}
constexpr ParamRow resonateRow(const char* label) {
    return stageSwitch(label, 0.5f, text::eitherOrNumber<kResonate>)
        .shownAs(text::either<kResonate>);
}

/// From `least` up by `range`.
constexpr float loud(float knob, float range, float least) { return range * turned(knob) + least; }
/// What a level control takes away in front of the tubes, while it turns up what is behind them.
constexpr float held(float knob) { return 9.0f * (1.0f - turned(knob)) - 6.0f; }

/// What a power amplifier's controls make of its parts. All in dB but for the places of knobs.
struct PowerSettings {
    int topology;
    int tube;
    float point;
    float lowDb, highDb;  // of the speaker's peaks
    float inDb = 0.0f;
    float outDb = 0.0f;
    int driver = 0;  // which triode
    float driverDb = 0.0f;
};

using PowerAmp = PowerSettings (*)(std::span<const float> values);

constexpr float kDriverBias = 0.12328f;
template <PowerAmp settings>
bool driver(std::span<const float> values, StageNumbers& numbers) {
    const PowerSettings to = settings(values);
    numbers = {dbToGain(kTopologies[to.topology].driverDb + to.driverDb), kDriverBias, 1.0f,
               static_cast<float>(to.driver)};
    return true;
}
template <PowerAmp settings>
bool power(std::span<const float> values, StageNumbers& numbers) {
    const PowerSettings to = settings(values);
    const Topology& topology = kTopologies[to.topology];
    const PowerChoice& tube = kPowerChoices[to.tube];
    numbers = {dbToGain(tube.inDb + topology.driveDb + to.inDb), 0.5f * turned(to.point) - 0.15f,
               static_cast<float>(tube.row), topology.isPair ? 1.0f : 0.0f};
    return true;
}
template <PowerAmp settings>
bool loudness(std::span<const float> values, StageNumbers& numbers) {
    const PowerSettings to = settings(values);
    numbers = {kTopologies[to.topology].level * dbToGain(kPowerChoices[to.tube].outDb + to.outDb)};
    return true;
}
template <PowerAmp settings>
bool lowPeak(std::span<const float> values, StageNumbers& numbers) {
    const PowerSettings to = settings(values);
    numbers = {kPowerChoices[to.tube].lowDb + to.lowDb, 92.0f, 1.0f};
    return true;
}
template <PowerAmp settings>
bool highPeak(std::span<const float> values, StageNumbers& numbers) {
    const PowerSettings to = settings(values);
    numbers = {kPowerChoices[to.tube].highDb + to.highDb, 4000.0f, 0.5f};
    return true;
}

/// From the inverter to the end of the power tubes, oversampled.
template <PowerAmp settings>
inline constexpr Stage kTubes[] = {
    stage::up(),
    stage::antiAlias(),
    stage::tube(driver<settings>),
    stage::dcBlock(20),
    stage::powerTubes(power<settings>),
    stage::antiAlias(),
    stage::down(),
    stage::dcBlock(20),
    stage::gain(1).by(loudness<settings>),
};
/// The speaker pushes back at its resonance, and in the highs.
template <PowerAmp settings>
inline constexpr Stage kSpeaker[] = {
    stage::peak(0, 92, 1).by(lowPeak<settings>),
    stage::peak(0, 4000, 0.5).by(highPeak<settings>),
};
inline constexpr Stage kPresenceCut = stage::highShelf(-5.25, 2270, 2);

inline constexpr GainKnobTable kPowerKnob = {{
    {0.591990113f, 0.591990113f, 0.591990113f, 100.0f, 3020.0f},
    {0.455549508f, 0.639549494f, 0.639549494f, 100.0f, 3000.0f},
    {0.463176519f, 0.739176273f, 0.739176273f, 260.0f, 3000.0f},
    {0.459999532f, 0.573096037f, 1.49309516f, 110.0f, 860.0f},
    {0.447888672f, 1.73588729f, 2.10388708f, 440.0f, 2840.0f},
}};

extern const BuilderDesign olvexPoweramp, olvexPowerampCrunch, olvexPowerampGlassy,
    olvexPowerampBlues, olvexPowerampMetal, olvexPowerampBass;
