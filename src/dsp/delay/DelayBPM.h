#pragma once

#include <span>
#include <string>

#include "dsp/LibCommon.h"

/// A note length that a delay or a modulation can follow.
struct NoteDivision {
    const wchar_t* text;  // "1/8d": dotted, "1/8t": a triplet
    float fraction;       // of a whole note, which lasts four beats
};

/// Tempo sync. It says what the time knob of an effect means while it follows the tempo: bands of
/// equal width, one for each note division; the last, "1/1", at the very end.
class DelayBPM : public LibCommon {
public:
    static const std::span<const NoteDivision> kDivisions;

    /// Seconds. `value` is the knob, from 0 to 1.
    float getDelayTime(float value, float bpm) const noexcept;
    std::wstring getDivisionText(float value) const;
};

/// The same with 1/32 triplets and dotted 1/32, as the modules of user-built delays count.
class OlvexDelayDelayBPM : public LibCommon {
public:
    static const std::span<const NoteDivision> kDivisions;

    float getDelayTime(float value, float bpm) const noexcept;
    std::wstring getDivisionText(float value) const;
};
