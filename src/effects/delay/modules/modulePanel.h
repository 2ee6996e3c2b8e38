#pragma once

#include <algorithm>

#include "dsp/math/gain.h"
#include "effects/delay/EchoTime.h"
#include "effects/frame/rows.h"

// The panel that the modules of the delay builder share, and what its knobs mean.

enum ModuleKnob {
    Time,
    ModeOfTime,
    Feedback,
    Mix,
    Tone,
    DriveAmount,
    Treble,
    Bass,
    DriveSwitch,
    DryDrive,
    WetDrive,
    Infinite,
    Separated,
};

enum TimeMode { Free, Note, Dotted, Triplet };

inline TimeMode moduleModeOf(float value) noexcept {
    return value < 0.0005f ? Free : value < 0.0015f ? Note : value < 0.0025f ? Dotted : Triplet;
}
inline std::wstring moduleModeText(float value) {
    constexpr const wchar_t* kTexts[] = {L"TIME", L"NOTE", L"DOT", L"TRIP"};
    return kTexts[moduleModeOf(value)];
}
inline float moduleShelfDb(float value) noexcept { return 24.0f * value - 12.0f; }
inline std::wstring moduleShelfText(float value) {
    return formatWide(L"%1.0fdB", moduleShelfDb(value));
}
inline std::wstring moduleDriveText(float value) {
    return value > 0.5f ? L"Drive On" : L"Drive Off";
}
inline std::wstring moduleInfiniteText(float value) { return value > 0.5f ? L"On" : L"Off"; }

/// Values that are only asked about read as tenths.
constexpr ParamRow moduleRow(const char* label, float initial, Control control, ParamText text,
                             std::span<const float> stops = {}) {
    return {.label = label, .initial = initial, .control = control, .text = text, .stops = stops};
}
inline constexpr ParamRow kModuleRows[] = {
    knobRow("Time", 0.6f),
    moduleRow("Mode", 0.0f, Control::List, moduleModeText, std::span(kCodes).first<4>()),
    knobRow("Feedback", 0.6f),
    knobRow("Mix", 0.5f),
    knobRow("Tone", 0.0f),
    knobRow("Drive", 0.0f),
    moduleRow("Treble", 0.5f, Control::CentredKnob, moduleShelfText),
    moduleRow("Bass", 0.5f, Control::CentredKnob, moduleShelfText),
    moduleRow("Tube", 0.0f, Control::Switch, moduleDriveText),
    knobRow("Dry Drive", 0.0f),
    knobRow("Wet Drive", 0.0f),
    moduleRow("Infinite", 0.0f, Control::Switch, moduleInfiniteText),
    moduleRow("Outputs", 0.0f, Control::Hidden, text::tenths),
};

/// Which division of the tempo the time knob means: its bands, all of them equally wide, each with
/// the entry of OlvexDelayDelayBPM.
inline double moduleDivisionAt(TimeMode mode, float knob) noexcept {
    const float width = mode == Note ? 0.16f : 0.2f;
    const int most = mode == Note ? 5 : 4;
    int band = 0;
    while (band < most && knob >= width * static_cast<float>(band + 1)) ++band;
    const int offset = mode == Note ? 0 : mode == Dotted ? 2 : 1;
    return (3 * band + offset) / 15.0;
}

/// From 1 ms to 3 s, slowly at first.
inline double moduleFreeSeconds(float knob) noexcept {
    const float way = 0.5f * (audioTaper(knob) + KnobTaper::gainAt(1, knob));
    return way > 0.986 ? 3.0 : 2.999 * way + 0.001;
}
inline float moduleToneHz(float knob) noexcept {
    return 13500.0f * audioTaper(1.0f - knob) + 1500.0f;
}
inline float moduleDriveLevel(float knob) noexcept { return dbToGain(9.0f * knob - 6.0f); }
inline float moduleWithin(float knob) noexcept { return std::clamp(knob, 0.0f, 1.0f); }
