#pragma once

#include "dsp/math/gain.h"
#include "effects/delay/EchoTime.h"
#include "effects/frame/rows.h"

// What the knobs of the delay builder's modules mean, and how they read.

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

/// A note as OlvexDelayDelayBPM counts it: a thirty-second that was doubled so often.
inline double moduleDivision(TimeMode mode, int doublings) noexcept {
    const int offset = mode == Note ? 0 : mode == Dotted ? 2 : 1;
    return (3 * doublings + offset) / 15.0;
}

/// Which division of the tempo the time knob means: its bands, all of them equally wide, each with
/// the entry of OlvexDelayDelayBPM.
inline double moduleDivisionAt(TimeMode mode, float knob) noexcept {
    const float width = mode == Note ? 0.16f : 0.2f;
    const int most = mode == Note ? 5 : 4;
    int band = 0;
    while (band < most && knob >= width * static_cast<float>(band + 1)) ++band;
    return moduleDivision(mode, band);
}

/// From 1 ms to 3 s, slowly at first.
inline double moduleFreeSeconds(float knob) {
    const float way = 0.5f * (tapered(knob) + KnobTaper::gainAt(1, knob));
    return way > 0.986 ? 3.0 : 2.999 * way + 0.001;
}
inline float moduleToneHz(float knob) noexcept { return 13500.0f * tapered(1.0f - knob) + 1500.0f; }
inline float moduleDriveAmount(float knob) noexcept { return dbToGain(9.0f * knob); }
inline float moduleDriveLevel(float knob) noexcept { return dbToGain(9.0f * knob - 6.0f); }
