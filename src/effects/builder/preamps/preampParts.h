#pragma once

#include "dsp/math/gain.h"
#include "dsp/math/toInt.h"
#include "effects/builder/BuilderFx.h"
#include "effects/builder/rows.h"
#include "effects/builder/texts.h"

// Two triodes in a row: what all preamps that players build have in common.

/// How loud each triode needs its input, and leaves its output, to be as loud as the others; and
/// how far the second one lets the low cut go.
struct TriodeVoicing {
    float firstInDb, secondInDb, secondOutDb;
    float lowCutHz;
};
inline constexpr TriodeVoicing kTriodeVoicings[] = {
    {0, 3, -3, 145}, {-3, -3, 3, 245}, {-6, -6, 3, 345}, {-4.5f, -4.5f, 3, 295}, {0, 3, -3, 145},
};
inline constexpr auto kTriodeCodes = makeCodes<5>();

/// What a preamp's controls make of the two triodes.
struct PreampSettings {
    int first, second;  // which triode
    float firstInDb, secondInDb, secondOutDb;
    float point;  // where the knob of the operating point stands
};
/// Levels by the number of tubes that a preamp pretends to have.
struct TubeCount {
    float firstInDb, secondInDb, secondOutDb;
};

/// The triode of a code; the first one for what is no code.
constexpr int triodeAt(float value) {
    const int32_t index = toInt(1000.0 * value + 0.5);
    return index >= 0 && index < 5 ? index : 0;
}
constexpr bool isTriodeCode(float value) {
    for (const float code : kTriodeCodes) {
        if (code == value) return true;
    }
    return false;
}
/// The same where a value between two codes counts as the nearer one.
constexpr bool isNearTriodeCode(float value) { return value < 0.0045; }
inline constexpr std::array<CodedList, 2> kTriodes = {
    {{"Tube 1", isTriodeCode}, {"Tube 2", isTriodeCode}}};
inline constexpr std::array<CodedList, 2> kNearTriodes = {
    {{"Tube 1", isNearTriodeCode}, {"Tube 2", isNearTriodeCode}}};

constexpr PreampSettings driven(float tube1, float tube2, const TubeCount& count, float driveDb,
                                float point) {
    return {triodeAt(tube1),           triodeAt(tube2),
            count.firstInDb + driveDb, count.secondInDb + driveDb,
            count.secondOutDb,         point};
}
constexpr float driveDb(float knob) { return 12.0f * turned(knob) - 6.0f; }
constexpr float operatingPoint(float knob) { return 0.5f * turned(knob) - 0.15f; }

using Preamp = PreampSettings (*)(std::span<const float> values);
template <Preamp settings>
bool firstTriode(std::span<const float> values, StageNumbers& numbers) {
    const PreampSettings to = settings(values);
    const float db = to.firstInDb + kTriodeVoicings[to.first].firstInDb;
    numbers = {dbToGain(db), operatingPoint(to.point), 1.0f, static_cast<float>(to.first)};
    return true;
}
template <Preamp settings>
bool secondTriode(std::span<const float> values, StageNumbers& numbers) {
    const PreampSettings to = settings(values);
    const TriodeVoicing& voicing = kTriodeVoicings[to.second];
    numbers = {dbToGain(to.secondInDb + voicing.secondInDb), operatingPoint(to.point),
               dbToGain(to.secondOutDb + voicing.secondOutDb), static_cast<float>(to.second)};
    return true;
}

/// The second triode, in the control given, sets the low cut.
template <int control>
bool triodeLowCut(std::span<const float> v, StageNumbers& numbers) {
    numbers = {0.5f * kTriodeVoicings[triodeAt(v[control])].lowCutHz + 5.0f};
    return true;
}

std::wstring triodeText(float value);
constexpr ParamRow triodeRow(const char* label, float initial) {
    return stageList(label, initial, triodeText, kTriodeCodes);
}

constexpr ParamRow bandRow(const char* label) {
    return stageCentred(label, text::fineDecibels<-15, 15>);
}
constexpr bool notZero(float value) { return value != 0.0f; }

/// The gain knob of most of them.
inline constexpr GainKnobTable kPreampKnob = {{
    {0.0f, 0.0f, 0.0084f, 550.0f, 4200.0f},
    {0.0096f, 0.0128f, 0.231984f, 2220.0f, 5980.0f},
    {0.0550424f, 0.0774424f, 0.8f, 360.0f, 4130.0f},
    {0.31893f, 0.32293f, 1.0f, 80.0f, 1390.0f},
    {0.667965f, 0.647965f, 1.0f, 660.0f, 1010.0f},
}};

/// Of one to five tubes, by a knob with five places.
int tubeCountAt(float value);
std::wstring tubeCountText(float value);
extern const TubeCount kTubeCounts[5];

extern const BuilderDesign olvexPreamp, olvexPreampGlassy, olvexPreampBlues, olvexPreampBass,
    olvexPreampCrunch, olvexPreampMetal;
