/*
 * Translates a reading into plain numbers and texts by index, replacing what a display couldn't
 * show.
 */
#include "practice/tuner/tunerParameters.h"

namespace {

// NaN fails both comparisons and gives `otherwise`, too.
float within(float lowest, float highest, float value, float otherwise) {
    return value >= lowest && value <= highest ? value : otherwise;
}

}  // namespace

float GetParameter(const TunerReading& reading, int index) noexcept {
    switch (index) {
        // Before anything was heard hz is 0, which is shown as 440.
        case 0: return within(25.0f, 8000.0f, reading.hz, 440.0f);
        case 1: return within(-50.0f, 50.0f, reading.cents, 0.0f);
        case 2: return within(0.0f, 6.0f, static_cast<float>(reading.octave), 0.0f);
        case 3: return reading.isPitch ? 0.0f : 1.0f;
        default: return -1.0f;
    }
}

const char* GetParameterName(int index) noexcept {
    constexpr const char* kNames[] = {"Note", "Cent", "Scale"};
    return index >= 0 && index < 3 ? kNames[index] : "";
}

const char* GetParameterText(const TunerReading& reading, int index) noexcept {
    // The note must be a valid index into kNoteNames; nothing checks it here.
    if (index == 0) return kNoteNames[static_cast<std::size_t>(reading.note)];
    return index == 1 ? "Cent" : "";
}
