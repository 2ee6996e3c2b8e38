/*
 * Describes each compressor pedal as a table of knobs and a function that turns their positions
 * into CompressorSettings; PeakCompressor does the rest. The functions find a knob by its place in
 * the table, so a row that moves must move in its function too. They may count on positions from 0
 * to 1, because PeakCompressor::apply clamps these before the call.
 */
#include "effects/dynamics/compressors/compressors.h"

#include <algorithm>
#include <cmath>

#include "dsp/math/gain.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"

namespace {

using Knobs = CompressorDesign::Knobs;

/// From 10^(0.1 * power) to 10^power.
float growingRatio(float knob, float power) {
    // The power sets both ends: 1.5 runs from 1.4:1 to 32:1, and 2.5 from 1.8:1 to 316:1, which is
    // as good as a limiter.
    return std::pow(10.0f, (0.9f * knob + 0.1f) * power);
}

// clang-format off

// When they are picked, compressors start as loud as the guitar.
constexpr ParamRow kPlainControls[] = {
    ParamRow{"Level",    0.5f}.startingAt(0.1f),
    {"Compress", 0.5f},
};
CompressorSettings redComp(const Knobs& knobs) {
    // One knob does two things: as it goes up, the threshold falls and the ratio grows. Half way
    // it gives -18 dB and 6.7:1.
    return {.thresholdDb = -36.0f * knobs[1],
            .ratio = growingRatio(knobs[1], 1.5f),
            .attackSeconds = 0.005f,
            .releaseSeconds = 0.235f,
            .level = dbToGain(30.0f * knobs[0])};
}

// Its knob opens the compressor: less and less of the sound is held, but harder.
constexpr ParamRow kCompressorControls[] = {
    ParamRow{"Level",     0.5f}.startingAt(0.3f),
    {"Threshold", 0.5f},
};
CompressorSettings compressor(const Knobs& knobs) {
    // Here the threshold rises together with the ratio: the knob runs from -36 dB at 1.8:1 to 0 dB
    // at 316:1.
    return {.thresholdDb = 36.0f * knobs[1] - 36.0f,
            .ratio = growingRatio(knobs[1], 2.5f),
            .attackSeconds = 0.0001f,
            .releaseSeconds = 0.235f,
            .level = dbToGain(16.0f * knobs[0])};
}

std::wstring padText(float value) { return value < 0.5f ? L"0dB" : L"-15dB"; }
constexpr ParamRow kOpticalControls[] = {
    {"Level",    0.5f, Control::CentredKnob},
    {"Compress", 0.5f},
    ParamRow{"Pad",      0.0f, Control::Switch, padText, padText, 1}.withNames(),
};
CompressorSettings opticalComp(const Knobs& knobs) {
    // The pad of 0.1778 is -15 dB. It lies in front of the rider, so switching it in also makes
    // the compressor hold less.
    return {.thresholdDb = -36.0f * knobs[1],
            .ratio = growingRatio(knobs[1], 2.5f),
            .attackSeconds = 0.01f,
            .releaseSeconds = 0.4f,
            .level = dbToGain(12.0f * knobs[0] - 6.0f),
            .pad = knobs[2] < 0.5f ? 1.0f : 0.1778f};
}

constexpr ParamRow kBassControls[] = {
    {"Compress", 1.0f},
    {"Level",    0.0f, Control::Knob, text::decibels<0, 15>, text::decibels<0, 15>},
};
CompressorSettings bassComp(const Knobs& knobs) {
    // At 0 the ratio is 1:1 and nothing is held, whatever the threshold. Half way it is 3:1 from
    // -9.5 dB, at the end 5:1 from -25 dB.
    return {.thresholdDb = 6.0f - 31.0f * knobs[0],
            .ratio = 1.0f + 4.0f * knobs[0],
            .attackSeconds = 0.01f,
            .releaseSeconds = 0.1f,
            .level = dbToGain(15.0f * knobs[1])};
}

/// Fastest at 0.28 of the way, as the pedal's own knob.
float blueAttack(float knob) { return 0.1f * timeTapered(knob) + 0.001f; }
// From -9 to 9 dB, flat at 0.5; the start of 0.48 in the tables gives -0.36 dB.
float blueTone(float knob) { return 18.0f * knob - 9.0f; }

constexpr ParamRow kBlueVantleControls[] = {
    {"Level",     0.6f},
    {"Tone",      0.48f, Control::CentredKnob},
    {"Attack",    0.4f},
    {"Threshold", 0.6f},
};
CompressorSettings blueCompVantle(const Knobs& knobs) {
    // Fields that are not named keep their defaults, here a ratio of 5 and a release of 0.25 s.
    return {.thresholdDb = 40.0f * KnobTaper::gainAt(0, knobs[3]) - 40.0f,
            .attackSeconds = blueAttack(knobs[2]),
            .level = dbToGain(30.0f * knobs[0] - 9.0f),
            .toneDb = blueTone(knobs[1])};
}

constexpr ParamRow kBlueControls[] = {
    ParamRow{"Volume",  0.6f}.startingAt(0.42f),
    {"Tone",    0.48f, Control::CentredKnob},
    {"Attack",  0.4f},
    {"Sustain", 0.6f},
};
CompressorSettings blueComp(const Knobs& knobs) {
    const float thresholdDb = -10.0f - 20.0f * knobs[3];
    const float t = dbToGain(thresholdDb), ratio = 5.0f;
    // Makes up for what a deeper threshold takes away. At a Sustain of 0.5 the threshold is -20 dB
    // and t is 0.1, so this is -4.19 / -0.95 = 4.4; the ends of the knob give about 1.7 and 13.
    // The divisor is zero for t = 0 and t = 2 only, and t stays between 0.03 and 0.32. A wider
    // threshold range has to keep clear of both.
    const float makeUp = (t * t - 2.0f * t - ratio + 1.0f) / (t * t * ratio - 2.0f * t * ratio);
    return {.thresholdDb = thresholdDb,
            .ratio = ratio,
            .attackSeconds = blueAttack(knobs[2]),
            .level = 1.41f * makeUp,
            .toneDb = blueTone(knobs[1]),
            .volume = knobs[0]};
}

constexpr ParamRow kBlendControls[] = {
    {"Blend",     0.7f},
    {"Attack",    0.4f},
    {"Level",     0.6f},
    {"Tone",      0.48f, Control::CentredKnob},
    {"Threshold", 0.6f},
};
CompressorSettings blendComp(const Knobs& knobs) {
    // The one design here that sets a blend. The others keep the default of 1, which leaves no dry
    // sound.
    return {.thresholdDb = 36.0f * KnobTaper::gainAt(0, knobs[4]) - 36.0f,
            .ratio = 4.0f,
            .attackSeconds = blueAttack(knobs[1]),
            .level = dbToGain(24.0f * knobs[2] - 12.0f),
            .toneDb = blueTone(knobs[3]),
            .blend = KnobTaper::gainAt(5, knobs[0])};
}

constexpr ParamRow kFourKnobControls[] = {
    {"Threshold", 0.6f},
    ParamRow{"Level",     0.7f}.startingAt(0.65f),
    {"Attack",    0.4f},
    {"Input",     0.5f, Control::CentredKnob},
};
CompressorSettings fourKnobComp(const Knobs& knobs) {
    // The Level knob works twice: as a gain from -9 to 27 dB behind the rider and as the position
    // of the tapered volume. The Input knob changes nothing at 0.5, where its pad is 0 dB.
    return {.thresholdDb = 40.0f * KnobTaper::gainAt(0, knobs[0]) - 40.0f,
            .attackSeconds = blueAttack(knobs[2]),
            .level = dbToGain(36.0f * knobs[1] - 9.0f),
            .pad = dbToGain(24.0f * knobs[3] - 12.0f),
            .volume = knobs[1]};
}

// It starts as a limiter, and as low as it goes: it reaches the hardest strokes only.
constexpr ParamRow kLevellerControls[] = {
    ParamRow{"Limit",  0.0f, Control::Switch}.startingAt(1.0f),
    ParamRow{"Gain",   0.75f}.startingAt(0.72f),
    ParamRow{"Reduce", 0.4f}.startingAt(1.0f),
};
CompressorSettings la2aComp(const Knobs& knobs) {
    // The gain behind the rider is fixed at 2, about 6 dB, and the Gain knob turns the tapered
    // volume instead. The switch picks 8:1 above 0.5 and 2.5:1 otherwise.
    return {.thresholdDb = -20.0f * knobs[2],
            .ratio = knobs[0] > 0.5f ? 8.0f : 2.5f,
            .attackSeconds = 0.01f,
            .releaseSeconds = 0.08f,
            .level = 2.0f,
            .volume = knobs[1]};
}

// Has to be static, as PeakCompressor keeps a reference to it.
constexpr CompressorDesign kBassComp = {kBassControls, bassComp};

}  // namespace

// The extern declarations in the header make these visible to other files. Without them a
// constexpr at this level would be private to this one.
constexpr CompressorDesign FxRedComp =        {kPlainControls,      redComp};
constexpr CompressorDesign fxCompressor =     {kCompressorControls, compressor};
constexpr CompressorDesign fxBBEOpticalComp = {kOpticalControls,    opticalComp};
// The flags are isSoft, hasTone and hasVolume, in this order. A function's toneDb or volume has no
// effect unless its flag is set.
constexpr CompressorDesign FxBlueCompVantle = {kBlueVantleControls, blueCompVantle, false, true};
constexpr CompressorDesign FxLA2AComp =       {kLevellerControls,   la2aComp, false, false, true};
constexpr CompressorDesign FxBlueComp =       {kBlueControls,       blueComp, true, true, true};
constexpr CompressorDesign FxComp =           {kBlendControls,      blendComp, false, true};
constexpr CompressorDesign fxKeeleyComp =     {kFourKnobControls,   fourKnobComp, false, false, true};
// clang-format on

FxBassComp::FxBassComp() : PeakCompressor(kBassComp) {}

void FxBassComp::setParameter(int32_t index, float value) {
    // The second knob is stored as it comes; it is clamped later, on its way into the settings.
    PeakCompressor::setParameter(index, index == 0 ? std::clamp(value, 0.0f, 1.0f) : value);
}
