/*
 * Holds the shared levels and labels for preamps that choose their number of tubes with a knob.
 */
#include "effects/builder/preamps/preampParts.h"

#include "dsp/amp/tubes.h"

// Each row stands for one tube more; tubeCountAt() must not exceed index 4.
const TubeCount kTubeCounts[5] = {
    {-15, -3, 24}, {-3, -3, 16}, {6, 6, 5}, {16, 16, 1}, {24, 24, -2}};

std::wstring triodeText(float value) {
    return formatWide(L"Tube Type: %s", kPreampTubes[triodeAt(value)].name);
}

int tubeCountAt(float value) {
    // A value of 0.5 passes 0.3 and 0.4 and stops at 0.6, giving index 2.
    constexpr double kNext[] = {0.3, 0.4, 0.6, 0.7};
    int count = 0;
    while (count < 4 && value >= kNext[count]) ++count;
    return count;
}

std::wstring tubeCountText(float value) {
    return formatWide(L"Tube Stage: %d", tubeCountAt(value) + 1);
}
