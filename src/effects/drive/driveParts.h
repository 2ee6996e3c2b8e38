#pragma once

#include <algorithm>
#include <cmath>
#include <span>
#include <string>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/gain.h"
#include "effects/circuit/Stage.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"

// What several drive pedals have in common.

inline std::wstring lowHighPass(float value) { return value > 0.5f ? L"HP" : L"LP"; }
inline std::wstring lowHigh(float value) { return value > 0.5f ? L"High" : L"Low"; }

/// A taper that never closes.
inline float openDrive(float knob) { return 0.9f * tapered(knob) + 0.1f; }
/// This one rises fast at first.
inline float earlyTaper(float knob) { return KnobTaper::gainAt(5, knob); }

/// A gain in even steps of decibels.
template <int fromDb, int toDb>
float sweep(float knob) {
    return dbToGain(fromDb + (toDb - fromDb) * knob);
}
/// A frequency in even steps of pitch.
template <int fromHz, int toHz>
float octaves(float knob) {
    return fromHz * std::pow(static_cast<float>(toHz) / fromHz, knob);
}
/// A level knob: tapered from silence up to 0 dB at the split, then in even steps of decibels.
template <int splitPercent, int topDb>
float splitLevel(float knob) {
    constexpr float kSplit = splitPercent / 100.0f;
    return knob < kSplit ? tapered(knob / kSplit) : sweep<0, topDb>((knob - kSplit) / (1 - kSplit));
}
/// For the rules of stages, which get the values as they were stored.
inline float knobAt(std::span<const float> values, int control) {
    return std::clamp(values[control], 0.0f, 1.0f);
}

// Around a shifted clipper: the more fuzz, the darker its input and the harder its output stage.
template <int lowestHz>
float fuzzHighCut(float knob) {
    return 2000.0f * (1.0f - tapered(knob)) + lowestHz;
}
inline float saturation(float knob) { return dbToGain(19.5f * knob - 5.0f); }

inline constexpr ParamRow kDriveToneLevel[] = {{"Drive", 0.6f}, {"Tone", 0.5f}, {"Level", 0.6f}};
inline constexpr ParamRow kBigMuffControls[] = {{"Level", 0.5f}, {"Tone", 0.5f}, {"Sustain", 0.6f}};

// Tone controls: what lows, middle and highs do at 0, 1/4, 1/2, 3/4 and 1.
// clang-format off
inline constexpr GainKnobTable kHumpTone = {{
    // low       middle      high        Hz    Hz
    {0.23403224, 0.26203224, 0.26203224,   60, 2990},
    {0.2518923,  0.2798923,  0.2798923,   310, 3010},
    {0.23925775, 0.35125774, 0.35125774,  300, 3000},
    {0.24821143, 0.6822114,  0.58421141, 1110, 2040},
    {0.24753717, 0,          1,           830, 1530},
}};

inline constexpr GainKnobTable kOpenTone = {{
    {0.0004,     0.53052098, 0.07,         35,  590},
    {0.0004,     0.53233898, 0.098,        35,  560},
    {0.28413701, 0.53613698, 0.168,        60,  520},
    {0.293367,   0.531367,   0.287,        60,  520},
    {0.429506,   0.54150599, 0.96150601,  140, 6600},
}};

/// From all lows to all highs, with a hole in the middle.
inline constexpr GainKnobTable kScoopTone = {{
    {0.68639451, 0.4763945,     0.014,      510, 1240},
    {1,          0.19727708,    0.49824181, 660, 4030},
    {0.3742981,  0.10829809,    0.50029808, 540, 3360},
    {0.25658426, 0.088584259,   0.81658423, 500, 3200},
    {0.14054161, 0.00054162001, 1,          620, 2460},
}};

/// In front of the clipper: the knob gives gain, and first of all to the highs.
inline constexpr GainKnobTable kFuzzGain = {{
    {0.042167999, 0.042167999, 0,           90,  630},
    {0.042125002, 0.042125002, 0.02,        50,  830},
    {0.037057001, 0.12905701,  0.14505699, 470, 1570},
    {0.036754999, 0.74875498,  0.68475503, 600, 1220},
    {0.030262001, 1,           1,          590, 2210},
}};
// clang-format on
